#pragma once

class CKHkVarnithGameRope;
class SampleLevel;
class Workshop;

void AddTugRope(Workshop& a_rShop, CKHkVarnithGameRope& a_rContest);
void AddTugEffects(SampleLevel& a_rLevel, CKHkVarnithGameRope& a_rContest); // water, dust, and cheers for who is ahead
