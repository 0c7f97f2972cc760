using Backend.Accounts;
using Backend.Configuration;
using Backend.Rules;
using Cindermoor.Interop;
using Google.Protobuf.WellKnownTypes;
using Grpc.Core;

namespace Backend.Services;

internal sealed class ProfileCalls(Players players, CurrentConfig config) : ProfileService.ProfileServiceBase
{
    // The pictures themselves belong to the clients.
    const int MostBasicAvatars = 1000;

    public override Task<UserProfile> GetCurrentProfile(Empty request, ServerCallContext context) => Task.FromResult(CallGate.PlayerOf(context).State.Profile);

    public override Task<Empty> DeleteCurrentProfile(Empty request, ServerCallContext context)
    {
        players.Delete(CallGate.PlayerOf(context));
        return Task.FromResult(new Empty());
    }

    public override Task<Empty> ChangeName(ChangeNameRequest request, ServerCallContext context)
    {
        if (!PlayerName.IsValid(request.Name))
            throw Refusal.BadRequest("The name has a wrong form.");
        if (PlayerName.IsReserved(request.Name))
            throw new RpcException(new Status(StatusCode.AlreadyExists, "The name belongs to the server."));
        return Change(
            context,
            player =>
            {
                player.Profile.Base.Name = request.Name;
                QuestBoards.Report(player, Deed.ChangedName, config.Current, config.Now);
            }
        );
    }

    public override Task<Empty> ChangeAvatar(ChangeAvatarRequest request, ServerCallContext context)
    {
        if (request.AvatarId is < 0 or >= MostBasicAvatars)
            throw Refusal.BadRequest("There is no such picture.");
        return Change(context, player => player.Profile.Base.Avatar = new UserAvatar { BasicAvatarIndex = request.AvatarId });
    }

    public override Task<Empty> ChangeAvatarNft(ChangeAvatarNftRequest request, ServerCallContext context)
    {
        var avatar =
            SignsOf(CallGate.PlayerOf(context).State).FirstOrDefault(avatar => avatar.Id == request.AvatarId)
            ?? throw Refusal.NotFound("There is no such picture.");
        return Change(context, player => player.Profile.Base.Avatar = new UserAvatar { NftAvatar = avatar });
    }

    public override Task<GetAvailableNftAvatarsResponse> GetAvailableNftAvatars(Empty request, ServerCallContext context) =>
        Task.FromResult(new GetAvailableNftAvatarsResponse { Avatars = { SignsOf(CallGate.PlayerOf(context).State) } });

    public override Task<Empty> SetTutorialStage(SetTutorialStageRequest request, ServerCallContext context) =>
        Change(context, player => player.Profile.TutorialStage = request.TutorialStage);

    /// <summary>New players name, once, who has brought them here, and get a coupon for it.</summary>
    public override Task<Empty> ApplyInviteCode(ApplyInviteCodeRequest request, ServerCallContext context)
    {
        var player = CallGate.PlayerOf(context);
        if (players.FindByInviteCode(request.Code) is not { } inviter || inviter == player)
            throw Refusal.NotFound("There is no such code.");
        if (inviter.State.Profile.InviteStatus?.InviterId == player.Id)
            throw Refusal.NotPossible("The player has invited the other one himself.");
        return Change(
            context,
            state =>
            {
                var status = state.Profile.InviteStatus;
                if (status.Invited || status.ApplyDeadline.ToDateTime() < config.Now)
                    throw Refusal.NotPossible("It is too late for a code.");
                (status.Invited, status.InviterId) = (true, inviter.Id);
                if (config.Current.Server.InviteCouponId is > 0 and var coupon && !state.CouponIds.Contains(coupon))
                    state.CouponIds.Add(coupon);
            }
        );
    }

    /// <summary>What he has collected stays when he falls: the road knows how far he has come.</summary>
    IEnumerable<NftAvatar> SignsOf(PlayerState player)
    {
        int highest = player
            .Quests.Where(board => board.Type == QuestType.TrophyRoad)
            .SelectMany(board => board.Points)
            .Select(point => point.League)
            .Append(player.Profile.League)
            .Max();
        return config.Current.Server.Signs.Where(sign => sign.League <= highest).Select(sign => sign.Avatar);
    }

    static Task<Empty> Change(ServerCallContext context, Action<PlayerState> operation)
    {
        CallGate
            .PlayerOf(context)
            .Change(player =>
            {
                operation(player);
                return true;
            });
        return Task.FromResult(new Empty());
    }
}
