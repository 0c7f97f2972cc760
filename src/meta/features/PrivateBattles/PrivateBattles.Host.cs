namespace Orrery.Meta;

// Commands of the host. The server refuses them from others, except that spectators may take a free slot.
public sealed partial class PrivateBattles
{
    public void MakeHost(LobbyMember member)
    {
        SetHost(member.PlayerId);
        SetReadyStatus(false);
        Send(new LobbyStreamingClientMessage { ChangeHost = new LobbyChangeHost { PlayerId = member.PlayerId } });
    }

    public void TurnToLeft(LobbyMember member) => TakeSlot(member, MatchPlayerSlot.Player1, MatchPlayerSlot.Player2);

    public void TurnToRight(LobbyMember member) => TakeSlot(member, MatchPlayerSlot.Player2, MatchPlayerSlot.Player1);

    public void MakeSpectator(LobbyMember member)
    {
        member.Slot = MatchPlayerSlot.Spectator;
        var members = lobbyMembers.Value.Members;
        if (members.Remove(member))
            members.Add(member);
        SendSlot(member);
    }

    public void KickPlayer(LobbyMember member) =>
        Remove(member, new LobbyStreamingClientMessage { KickPlayer = new LobbyKickPlayerRequest { PlayerId = member.PlayerId } });

    public void BanPlayer(LobbyMember member) =>
        Remove(member, new LobbyStreamingClientMessage { BanPlayer = new LobbyBanPlayerRequest { PlayerId = member.PlayerId } });

    /// <summary>Players return to their slot after a match. Not even the host may reassign it.</summary>
    public bool IsReserved(MatchPlayerSlot slot) => lobbyMembers.Value is { RunningMatch: not null } room && room.Away.Any(member => member.Slot == slot);

    /// <summary>Nothing happens when the player isn't the host.</summary>
    public void StartMatch()
    {
        if (isHost)
            Send(new LobbyStreamingClientMessage { StartMatch = new LobbyStartMatchRequest() });
    }

    void TakeSlot(LobbyMember member, MatchPlayerSlot slot, MatchPlayerSlot other)
    {
        if (lobbyMembers.Value.Members.FirstOrDefault(occupant => occupant.Slot == slot) is { } occupant)
            occupant.Slot = other;
        member.Slot = slot;
        SendSlot(member);
    }

    void SendSlot(LobbyMember member) =>
        Publish(
            new LobbyStreamingClientMessage
            {
                ChangeMemberSlot = new LobbyChangeMemberSlot { PlayerId = member.PlayerId, NewSlot = member.Slot },
            }
        );

    void Remove(LobbyMember member, LobbyStreamingClientMessage command)
    {
        lobbyMembers.Value.Members.Remove(member);
        Publish(command);
    }

    void Publish(LobbyStreamingClientMessage command)
    {
        lobbyMembers.Republish();
        UpdateReadyStatus();
        Send(command);
    }
}
