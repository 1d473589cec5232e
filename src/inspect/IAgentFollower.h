#pragma once

// The engine's debugger can follow the code of one agent. This is all that a watch window knows of it.
class IAgentFollower {
public:
    virtual ~IAgentFollower() = default;
    virtual int FollowedUnid() const = 0; // -1 when there is none
    virtual void ToggleFollowing(int unid) = 0;
};
