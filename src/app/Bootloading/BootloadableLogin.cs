namespace Orrery.App;

[RequireBootloadable(typeof(BootloadableApp), typeof(BootloadableNetwork), typeof(BootloadableConfigs))]
sealed class BootloadableLogin : IBootloadable
{
    public async Task LoadAsync()
    {
        if (await Net.Session.current.Login(Net.uniqueUserId) != Net.Session.Status.LoggedIn)
            throw new TroubleException("Network login failed");
    }

    public Task UnloadAsync()
    {
        Net.Session.current.Logout();
        return Task.CompletedTask;
    }
}
