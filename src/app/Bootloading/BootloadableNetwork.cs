namespace Orrery.App;

/// <summary>Where the servers are.</summary>
[RequireBootloadable(typeof(BootloadableApp))]
sealed class BootloadableNetwork : IBootloadable
{
    public async Task LoadAsync()
    {
        if (await Net.Session.current.FetchEntrypoint() != Net.Session.Status.EntryPointFetched)
            throw new TroubleException("Network fetch entry point failed");
    }

    public Task UnloadAsync() => Task.CompletedTask;
}
