#pragma once

class CKHkVarnithGameHammer;
class Shore;

// The clapper, the gong on wheels that it is thrown at, and those who judge.
void AddThrowThings(Shore& a_rShore, CKHkVarnithGameHammer& a_rContest);
