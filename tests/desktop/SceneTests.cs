using Hollin.Screens;
using Orrery;
using Orrery.Console;

namespace Hollin.Desktop.Tests;

public sealed class SceneTests
{
    public static IEnumerable<TheoryDataRow<string>> names => TestScenes.names.Select(n => new TheoryDataRow<string>(n));

    [Theory]
    [MemberData(nameof(names))]
    public void EveryTestSceneDrawsWithoutAnError(string scene) =>
        WindowTest.Run(
            (engine, window) =>
            {
                var errors = new List<string>();
                void Collect(LogType type, string message)
                {
                    if (type is LogType.Error or LogType.Assert or LogType.Exception)
                        errors.Add(message);
                }
                using var stack = new ScreenStack(engine);
                BattleAssets.Register(engine.assets);
                BattleScenes.Register(engine.scenes);
                TestScenes.Register(engine.scenes);
                Log.MessageLogged += Collect;
                var loading = engine.scenes.LoadSingle(scene);
                for (int i = 0; i < 4 || !loading.IsCompleted; i++)
                    window.RunFrame();
                engine.scenes.DestroyAll();
                window.RunFrame();
                Log.MessageLogged -= Collect;
                Assert.Empty(errors);
            }
        );
}
