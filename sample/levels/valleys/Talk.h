#pragma once

// What people say in the valleys.

#include "sample/levels/valleys/Story.h"
#include "sample/sound/People.h"

// Of the crier, as long as this is to be done next, and when the bell has rung.
CKSekens* AddNews(Speech& a_rSpeech, StoryTask a_eTask);
CKSekens* AddEveningNews(Speech& a_rSpeech);
CKSekens* AddNewsOfEnd(Speech& a_rSpeech); // once the last trial is won
CKSekens* AddGossip(Speech& a_rSpeech);    // of two villagers
CKSekens* AddEveningGossip(Speech& a_rSpeech);
CKSekens* AddWatchmansWords(Speech& a_rSpeech); // when he is greeted
CKSekens* AddSalesTalk(Speech& a_rSpeech);      // at the stall where moves are sold
CKSekens* AddClosingTalk(Speech& a_rSpeech);    // there, in the evening

// Of the heroes.
CKSekens* AddFoundWords(Speech& a_rSpeech, StoryTask a_eTask);
CKSekens* AddHint(Speech& a_rSpeech, StoryTask a_eTask); // where to go for it
CKSekens* AddTowerHint(Speech& a_rSpeech);               // in the village
CKSekens* AddHeartsHint(Speech& a_rSpeech);              // for two players
CKSekens* AddRibbonHint(Speech& a_rSpeech);              // when the wagon is away
CKSekens* AddLarkNews(Speech& a_rSpeech);                // a film has become free

// In the scenes of the story, in their order.
CKSekens* AddOpeningCall(Speech& a_rSpeech);
CKSekens* AddOpeningTalk(Speech& a_rSpeech);
CKSekens* AddOpeningOffer(Speech& a_rSpeech); // of Orla
CKSekens* AddOpeningWay(Speech& a_rSpeech);   // of Joss, before the lane
CKSekens* AddStrikersWords(Speech& a_rSpeech);
CKSekens* AddEveningCall(Speech& a_rSpeech);
CKSekens* AddEveningOutlook(Speech& a_rSpeech); // where the trials begin
CKSekens* AddTrialsHint(Speech& a_rSpeech);     // later, in the village
CKSekens* AddFeastCall(Speech& a_rSpeech);      // the last trial is won
CKSekens* AddFeastRide(Speech& a_rSpeech);      // round the fountain
CKSekens* AddFeastThanks(Speech& a_rSpeech);
CKSekens* AddLastWords(Speech& a_rSpeech);
CKSekens* AddWordsAfterFeast(Speech& a_rSpeech); // what there is to do now

// In the hollow way.
CKSekens* AddChaffCall(Speech& a_rSpeech);
CKSekens* AddCrowTalk(Speech& a_rSpeech);   // of Orla and Joss, whom they mean
CKSekens* AddBrawlHint(Speech& a_rSpeech);  // of Orla, in the fight
CKSekens* AddDizzyHint(Speech& a_rSpeech);  // whom one can grab
CKSekens* AddCloserHint(Speech& a_rSpeech); // and from where
CKSekens* AddAppleHint(Speech& a_rSpeech);
CKSekens* AddBrawlAgain(Speech& a_rSpeech); // after a defeat
CKSekens* AddBrawlPraise(Speech& a_rSpeech);
CKSekens* AddGorgeCall(Speech& a_rSpeech);
CKSekens* AddHollowWayHint(Speech& a_rSpeech);
CKSekens* AddKeepersWarning(Speech& a_rSpeech);

// At the mill: what is up there, how one gets there, and what helps.
CKSekens* AddMillSight(Speech& a_rSpeech);
CKSekens* AddMillWay(Speech& a_rSpeech);
CKSekens* AddMillPlatesHint(Speech& a_rSpeech); // too late
CKSekens* AddFizzHint(Speech& a_rSpeech);       // before the bottle
CKSekens* AddSpinHint(Speech& a_rSpeech);       // once it is drunk
CKSekens* AddWhirlHint(Speech& a_rSpeech);      // while they are a whirlwind
CKSekens* AddWhirlLostHint(Speech& a_rSpeech);  // it has left the yard
CKSekens* AddGranaryWords(Speech& a_rSpeech);   // it has opened
CKSekens* AddYardHint(Speech& a_rSpeech);
CKSekens* AddBarePlatesHint(Speech& a_rSpeech); // the hay is off them
CKSekens* AddGranaryHint(Speech& a_rSpeech);
CKSekens* AddGripHint(Speech& a_rSpeech);                  // somebody hangs there
CKSekens* AddRoofHint(Speech& a_rSpeech);                  // somebody has got up
CKSekens* AddPullWords(Speech& a_rSpeech, bool a_bToJoss); // to the second player, who is fetched up there
CKSekens* AddBoardHint(Speech& a_rSpeech);
CKSekens* AddShedHint(Speech& a_rSpeech); // he has fallen off the board

// At the gate that opens when all plates of the lane are pressed.
CKSekens* AddKeepersHint(Speech& a_rSpeech);
CKSekens* AddKeepersWelcome(Speech& a_rSpeech); // from outside his gate
CKSekens* AddKeepersWords(Speech& a_rSpeech);
CKSekens* AddGatePraise(Speech& a_rSpeech); // of Joss
CKSekens* AddGateNews(Speech& a_rSpeech);   // of the first plate
CKSekens* AddGateHint(Speech& a_rSpeech);   // of Joss: too late

// In the gully, where plates raise the steps to the shaft.
CKSekens* AddEdgeHint(Speech& a_rSpeech);    // at the bottom
CKSekens* AddGullySight(Speech& a_rSpeech);  // from the road
CKSekens* AddWayDownHint(Speech& a_rSpeech); // from the mill's roofs, with the hammer's head
CKSekens* AddRocksWarning(Speech& a_rSpeech);
CKSekens* AddGullyHint(Speech& a_rSpeech, bool a_bSteps); // in there, without or with the steps to the shaft
CKSekens* AddHighStepHint(Speech& a_rSpeech);
CKSekens* AddStepNews(Speech& a_rSpeech); // of the first one
CKSekens* AddStepsPraise(Speech& a_rSpeech);
