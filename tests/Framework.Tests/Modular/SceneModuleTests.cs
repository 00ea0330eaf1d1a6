using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Quarn.Modular.Ioc;
using Quarn.Modular.Scene;
using Quarn.Runtime;
using Xunit;

namespace Brimhold.Framework.Tests.Modular;

public sealed class SceneModuleTests : IDisposable
{
    private sealed class Logic(List<string> calls) : IScene
    {
        public string SceneName { get; set; } = "";
        public bool Started { get; private set; }
        public void Init() => calls.Add($"init {SceneName}");
        public void Update(float deltaTime) => calls.Add($"update {SceneName}");
        public void Dispose() => calls.Add($"dispose {SceneName}");

        public void Start() => Started = SceneName != "Idle";

        public void End()
        {
            Started = false;
            calls.Add($"end {SceneName}");
        }
    }

    private sealed class Factory(List<string> calls) : ISceneFactory
    {
        public IScene Create(string sceneName) => new Logic(calls);
    }

    private sealed class Load : Progress
    {
        public override void Tick(int param) => Percentage = param;
    }

    private readonly Stage stage = new();
    private readonly List<string> calls = [];
    private readonly SceneModule scenes = new();

    public SceneModuleTests()
    {
        var content = Path.Combine(stage.DataFolder, "content");
        Directory.CreateDirectory(content);
        foreach (var name in (string[])["Town", "Field", "Idle"])
            File.WriteAllText(Path.Combine(content, name + ".scene.json"), $$"""{ "objects": [ { "name": "Of{{name}}" } ] }""");
        Assets.OpenLoose(content);
        IoCRepository.Instance.Bind<ISceneFactory>(new Factory(calls));
        scenes.Init();
        IocHelper.InjectIocContext(scenes);
        scenes.Start();
    }

    public void Dispose()
    {
        SingletonManager.Instance.Dispose();
        stage.Dispose();
    }

    private static string Loaded() =>
        string.Join(" ", new[] { "Town", "Field", "Idle" }.Where(n => GameObject.Find("Of" + n) != null));

    [Fact]
    public void ScenesLiveWithTheirLogic()
    {
        scenes.AddScene("Town");
        scenes.AddScene("Idle");
        Assert.Equal("Town Idle", Loaded());
        scenes.Update(0);
        Assert.Equal(["init Town", "init Idle", "update Town"], calls);
        calls.Clear();

        // Only the second of two loads in a row gets its logic.
        IoCRepository.Instance.Get<ISceneService>()!.LoadScene("Town");
        scenes.LoadScene("Field");
        Assert.Equal(["end Town", "dispose Town", "end Idle", "dispose Idle"], calls);
        stage.Until(() => Loaded() == "Field");
        Assert.Equal("init Field", calls[^1]);
        Assert.Equal(5, calls.Count);

        scenes.LoadScene("Town");
        scenes.Dispose();
        stage.Frame(100);
        Assert.Equal("dispose Field", calls[^1]);
    }

    [Theory]
    [InlineData(99, 99, false)]
    [InlineData(150, 100, true)]
    public void AProgressEndsAtAHundred(int ticked, int percentage, bool done)
    {
        var load = new Load();
        load.Tick(ticked);
        Assert.Equal((percentage, done), (load.Percentage, load.Done));
        load.Clear();
        Assert.Equal(0, load.Percentage);
    }
}
