using Backend.Accounts;
using Cindermoor.Interop;

namespace Backend.Tests;

public sealed class StoreTests : IDisposable
{
    const int players = 64;

    readonly string folder = Directory.CreateTempSubdirectory("backend-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void OfManyChangesAtOnceOnlyTheImpossibleOnesFail()
    {
        using (var store = new AccountStore(folder))
        {
            var ids = Enumerable
                .Range(0, players)
                .Select(i => store.AddPlayer(LoginKind.Device, $"{i}", $"old{i}", id => NewState($"old{id}"))!.Value)
                .ToList();
            var outcomes = new bool[players];
            var threads = ids.Select((id, i) => new Thread(() => outcomes[i] = store.TrySavePlayers([(id, NewState(i % 2 == 0 ? $"new{i}" : "new0"))])))
                .ToList();
            threads.ForEach(static thread => thread.Start());
            threads.ForEach(static thread => thread.Join());
            // The first one's name goes to him, or to one of the others who want it.
            Assert.Equal(players / 2, outcomes.Count(static isStored => isStored));
            Assert.All(Enumerable.Range(1, players / 2 - 1), i => Assert.True(outcomes[i * 2]));
        }
        using var again = new AccountStore(folder);
        var names = Enumerable.Range(1, players).Select(id => again.LoadPlayer(id)!.Profile.Base.Name).ToList();
        Assert.Equal(players / 2, names.Count(static name => name.StartsWith("new", StringComparison.Ordinal)));
    }

    static PlayerState NewState(string name) => new() { Profile = new UserProfile { Base = new UserProfile.Types.Base { Name = name } } };
}
