#pragma once

// A level whose scripts a test writes, with a node that its zones watch.

#include "authoring/Scripts.h"
#include "core/CKClock.h"
#include "engine/CKGameLoop.h"
#include "engine/CKLevel.h"
#include "events/CKDetectedMovable.h"
#include "events/CKSrvDetect.h"
#include "render/CNode.h"
#include "tests/fuzz/HostileWorld.h"

// Notes the messages that it gets.
class Listener : public CKClass<Listener, CKBaseObject, 12, 1002>
{
public:
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override
    {
        m_aui16Heard.push_back(a_ui16Message);
        m_LastPayload = a_rPayload;
        return 0;
    }
    std::vector<u16> TakeHeard() { return std::exchange(m_aui16Heard, {}); }

    std::vector<u16> m_aui16Heard;
    CKMessagePayload m_LastPayload;
};
inline const CKClassDescriptor<Listener> g_Listener;

class ScriptBox : public HostileWorld
{
protected:
    ScriptBox() { m_Scripts.Follow(m_rWalker); }

    CSGMovable& GetWalker() { return *Pages().m_pSrvDetect->m_apFollowed[0]->m_aEntries[0].m_pNode; }
    // One frame later he is there.
    void WalkTo(const CKVector3& a_vPlace)
    {
        static_cast<CNode&>(GetWalker()).SetPosition(a_vPlace);
        Run(1);
    }

    CNode& m_rWalker = *AddNode();
    Scripts m_Scripts{m_rFirst};
};
