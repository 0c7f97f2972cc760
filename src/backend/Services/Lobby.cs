using System.Threading.Channels;
using Backend.Accounts;
using Backend.Matches;
using Cindermoor.Interop;

namespace Backend.Services;

/// <summary>A private room. Whoever comes first is its host; all who are in it hear of every change, in order.</summary>
/// <param name="version">Only clients of this version play together.</param>
/// <param name="isUnlikeServer">It is another one than the server's.</param>
internal sealed class Lobby(string version, bool isUnlikeServer, RunningMatches matches)
{
    const int MostMembers = 32;

    // A client that reads nothing for this long has lost the thread.
    const int MostWaiting = 256;

    readonly Lock gate = new();
    readonly List<Seat> seats = [];
    readonly HashSet<long> banned = [];

    // Where those sat who are in the last match, until they come back from it.
    readonly Dictionary<long, (MatchPlayerSlot Slot, bool IsHost)> away = [];
    (MatchInfo Match, Player[] Players)? last;

    public bool IsEmpty
    {
        get
        {
            lock (gate)
                return seats.Count == 0;
        }
    }

    MatchInfo? RunningMatch => last is var (match, players) && players.Any(matches.IsPlaying) ? match : null;

    /// <summary>Lets the player in, or tells him why not and ends his news.</summary>
    public Seat Join(Player person, MatchPlayer player, LobbyJoinRequest request)
    {
        var seat = new Seat(
            person,
            new LobbyMember { PlayerId = player.Profile.Id, MatchPlayer = player },
            [.. request.MapsAvailable],
            Channel.CreateBounded<LobbyStreamingServerMessage>(new BoundedChannelOptions(MostWaiting) { SingleReader = true })
        );
        lock (gate)
        {
            if (request.ClientVersion != version)
                return Refuse(seat, LobbyError.Types.LobbyErrorCode.WrongVersion);
            if (banned.Contains(seat.Member.PlayerId))
                return Refuse(seat, LobbyError.Types.LobbyErrorCode.Banned);
            if (Find(seat.Member.PlayerId) is { } former)
                Remove(former, LobbyKickReason.DoubleEnter);
            if (seats.Count >= MostMembers)
                return Refuse(seat, LobbyError.Types.LobbyErrorCode.Closed);

            Sit(seat.Member, FindFreeSlot());
            seats.Add(seat);
            if (RunningMatch is { } running)
                matches.LetWatch(running.MatchId, person);
            if (away.Remove(seat.Member.PlayerId, out var place))
                GiveBack(seat, place.Slot, place.IsHost);
            TellMembers();
            return seat;
        }
    }

    public void Leave(Seat seat)
    {
        lock (gate)
        {
            if (seats.Remove(seat))
                TellMembers();
        }
    }

    public void Handle(Seat sender, LobbyStreamingClientMessage message)
    {
        lock (gate)
        {
            if (!seats.Contains(sender))
                return;
            if (message.Ready is { } ready)
            {
                sender.Member.IsReady = ready.Value;
                Tell(
                    new LobbyStreamingServerMessage
                    {
                        ReadyChanged = new LobbyChangeReady { PlayerId = sender.Member.PlayerId, Value = ready.Value },
                    }
                );
            }
            else if (message.Ping is null && !((sender.Member.IsHost || TakesFreePlace(sender, message)) && Obey(sender, message)))
            {
                // His copy of the room shows already what he wanted.
                sender.Tell(Members());
            }
        }
    }

    /// <summary>Whoever watches may sit down where nobody sits.</summary>
    bool TakesFreePlace(Seat sender, LobbyStreamingClientMessage message) =>
        message.ChangeMemberSlot is { } change
        && change.PlayerId == sender.Member.PlayerId
        && sender.Member.Slot == MatchPlayerSlot.Spectator
        && SeatAt(change.NewSlot) is null;

    /// <returns>False when nothing has come of it.</returns>
    bool Obey(Seat host, LobbyStreamingClientMessage message)
    {
        if (message.StartMatch is not null)
        {
            StartMatch();
            return true;
        }
        long target = message.KickPlayer?.PlayerId ?? message.BanPlayer?.PlayerId ?? message.ChangeHost?.PlayerId ?? message.ChangeMemberSlot?.PlayerId ?? 0;
        if (Find(target) is not { } seat)
            return false;

        if (message.ChangeHost is not null)
        {
            host.Member.IsHost = false;
            seat.Member.IsHost = true;
            Tell(new LobbyStreamingServerMessage { HostChanged = new LobbyHostChanged { NewHostPlayerId = target } });
            return true;
        }
        if (message.ChangeMemberSlot is { } change)
        {
            if (!Enum.IsDefined(change.NewSlot))
                return false;
            Move(seat, change.NewSlot);
        }
        else if (message.BanPlayer is not null)
        {
            banned.Add(target);
            Tell(new LobbyStreamingServerMessage { BanPlayer = new LobbyBanPlayer { PlayerId = target } });
            Remove(seat);
        }
        else
        {
            Remove(seat, LobbyKickReason.KickedByHost);
        }
        TellMembers();
        return true;
    }

    /// <summary>The room stays: its members come back to it.</summary>
    void StartMatch()
    {
        Seat?[] players = [SeatAt(MatchPlayerSlot.Player1), SeatAt(MatchPlayerSlot.Player2)];
        if (players is not [{ Member.IsReady: true } left, { Member.IsReady: true } right] || MatchQueue.CommonMaps(left.Maps, right.Maps) is not [_, ..] maps)
        {
            Tell(Error(LobbyError.Types.LobbyErrorCode.StartMatchFailed, "Two players are needed who are ready, and a map that both have."));
            return;
        }
        // The places in the match are those in the room, also for who watches.
        var people = seats.OrderBy(seat => seat != left).ThenBy(seat => seat != right).Select(seat => (seat.Player, seat.Member.MatchPlayer.Clone())).ToList();
        var match = matches.Create(GameMode.Private, maps, people, isUnlikeServer);
        last = (match, [left.Player, right.Player]);
        Tell(new LobbyStreamingServerMessage { StartMatch = new LobbyStartMatchResponse { MatchInfo = match } });
        away.Clear();
        foreach (var seat in seats)
        {
            away.Add(seat.Member.PlayerId, (seat.Member.Slot, seat.Member.IsHost));
            seat.Member.IsReady = false;
        }
        TellMembers();
    }

    void GiveBack(Seat seat, MatchPlayerSlot slot, bool isHost)
    {
        Move(seat, slot);
        if (isHost)
            seats.ForEach(other => other.Member.IsHost = other == seat);
    }

    Seat? SeatAt(MatchPlayerSlot slot) => seats.Find(seat => seat.Member.Slot == slot);

    /// <summary>Whoever has sat there takes the other player's place if it's free, or else watches.</summary>
    void Move(Seat seat, MatchPlayerSlot slot)
    {
        var former = slot == MatchPlayerSlot.Spectator ? null : seats.Find(other => other != seat && other.Member.Slot == slot);
        Sit(seat.Member, slot);
        if (former is not null)
            Sit(former.Member, FindFreeSlot());
    }

    MatchPlayerSlot FindFreeSlot() =>
        new[] { MatchPlayerSlot.Player1, MatchPlayerSlot.Player2 }.FirstOrDefault(slot => seats.All(seat => seat.Member.Slot != slot));

    static void Sit(LobbyMember member, MatchPlayerSlot slot)
    {
        member.Slot = member.MatchPlayer.Slot = slot;
        member.IsReady &= slot != MatchPlayerSlot.Spectator;
    }

    Seat? Find(long player) => seats.Find(seat => seat.Member.PlayerId == player);

    void Remove(Seat seat, LobbyKickReason reason)
    {
        Tell(
            new LobbyStreamingServerMessage
            {
                KickPlayer = new LobbyKickPlayer { PlayerId = seat.Member.PlayerId, Reason = reason },
            }
        );
        Remove(seat);
    }

    void Remove(Seat seat)
    {
        seats.Remove(seat);
        seat.News.Writer.TryComplete();
    }

    // Without a host it is the first who plays, and the first of all where nobody does.
    void TellMembers()
    {
        if (seats.Count > 0 && !seats.Exists(seat => seat.Member.IsHost))
            (seats.Find(seat => seat.Member.Slot != MatchPlayerSlot.Spectator) ?? seats[0]).Member.IsHost = true;
        Tell(Members());
    }

    // Copies: they are sent while the room goes on.
    LobbyStreamingServerMessage Members() =>
        new()
        {
            LobbyMembersChanged = new LobbyMembers { Members = { seats.Select(seat => seat.Member.Clone()) }, RunningMatch = RunningMatch },
        };

    void Tell(LobbyStreamingServerMessage news) => seats.ForEach(seat => seat.Tell(news));

    static Seat Refuse(Seat seat, LobbyError.Types.LobbyErrorCode why)
    {
        seat.Tell(Error(why, ""));
        seat.News.Writer.Complete();
        return seat;
    }

    static LobbyStreamingServerMessage Error(LobbyError.Types.LobbyErrorCode code, string message) =>
        new()
        {
            Error = new LobbyError { Code = code, Message = message },
        };

    /// <summary>A member and what he hasn't heard yet.</summary>
    public sealed record Seat(Player Player, LobbyMember Member, int[] Maps, Channel<LobbyStreamingServerMessage> News)
    {
        public void Tell(LobbyStreamingServerMessage news)
        {
            if (!News.Writer.TryWrite(news))
                News.Writer.TryComplete();
        }
    }
}
