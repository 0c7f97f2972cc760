namespace Cindermoor.Interop.Identity;

public enum MergeAccountStatus
{
    Success = 0,
    PlayerAlreadyHaveLinkedAccount = 1,
    AccountAlreadyLinkedToAnotherPlayer = 2,
}
