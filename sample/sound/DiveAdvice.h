#pragma once

class CKSekens;
class Speech;

CKSekens* AddDiveAdvice(Speech& a_rSpeech); // for whoever wants to dive and stands on the ground
