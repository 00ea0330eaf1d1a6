using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Game.Tests.Resources;
using Brimhold.Game.Tests.Startup;
using Brimhold.Pack;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using Quarn.Modular.Ioc;
using Quarn.Modular.UI;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Samples;

/// <summary>The sample's content with a script that opens the fair and nothing else.</summary>
public sealed class PackedFair : IDisposable
{
    private readonly ContentFolder content = new();

    public PackedFair()
    {
        PackedSample.Copy(Checkout.Content, content.Path);
        content.Write("scripts/main.lua", """
            package.loaded.chat = { setVisible = function() end }
            package.loaded.home = { show = function() left = true end }
            require "tips"
            function main() require "fair".open() end
            """);
        Packer.Run(content.Path, Client, null);
    }

    public string Client => content.Path + "/.packed";

    public void Dispose() => content.Dispose();
}

/// <summary>The fair with its own scripts and screens, without a realm and without a player.</summary>
public sealed class FairTests(PackedFair fair) : IClassFixture<PackedFair>, IDisposable
{
    private readonly BundleStage stage = new(packed: fair.Client);
    private readonly LogLines log = new();
    private ScriptLuaModule? scripts;

    public void Dispose()
    {
        log.Dispose();
        scripts?.Dispose();
        ScriptLuaModule.ReleaseLastLuaEnv(false);
        stage.Dispose();
    }

    private void Start(int language)
    {
        stage.Start();
        // Where the client hangs its layers.
        var above = new GameObject("UICamera");
        above.Transform.SetParent(new GameObject("GameApp").Transform);
        var root = new GameObject("UINewRoot", typeof(RectTransform), typeof(Canvas), typeof(CanvasScaler));
        root.Transform.SetParent(above.Transform);
        (root.GetComponent<CanvasScaler>()!.ScaleMode, root.GetComponent<CanvasScaler>()!.ReferenceSize) = (ScaleMode.ReferenceSize, UIRoot.UIResolution);
        root.AddComponent<UIRoot>();
        Global.DeviceLangType = (LangType)language;
        scripts = (ScriptLuaModule)IoCRepository.Instance.Create(typeof(ScriptLuaModule), typeof(ScriptLuaModule));
        IocHelper.InjectIocContext(scripts);
        scripts.Start();
        stage.Updates.Add(scripts.Update);
    }

    /// <summary>Labels of templates follow by themselves.</summary>
    [Fact]
    public void WhatThePagesWriteFollowsThePlayersLanguage()
    {
        Start((int)LangType.EN);
        for (var page = 0; page < 4; page++)
        {
            GameObject.FindFirst<Brimhold.Toolkit.Ui.UISelectGroup>()!.SelectItem(page);
            stage.Frame(5);
        }
        scripts!.Env!.Run("require('texts').choose(cs.LangType.CN) for _, write in pairs(require('player').onLanguage) do write() end", "test");
        for (var page = 0; page < 4; page++)
        {
            GameObject.FindFirst<Brimhold.Toolkit.Ui.UISelectGroup>()!.SelectItem(page);
            stage.Frame(5);
            var written = GameObject.FindAll<Text>().Where(t => t.GetComponent<Brimhold.Toolkit.Ui.StaticLabel>() is null).Select(t => t.text);
            Assert.DoesNotContain(written, text => text.Any(char.IsAsciiLetter));
        }
    }

    /// <summary>In every language all texts of all pages fit their places.</summary>
    [Theory]
    [InlineData((int)LangType.EN)]
    [InlineData((int)LangType.CN)]
    [InlineData((int)LangType.TH)]
    public void EveryPageIsComplete(int language)
    {
        Start(language);
        for (var page = 0; page < 4; page++)
        {
            GameObject.FindFirst<Brimhold.Toolkit.Ui.UISelectGroup>()!.SelectItem(page);
            stage.Frame(30);
            var cut = GameObject.FindAll<Text>().Where(t => !t.Overflow && t.Generator.VisibleCharacters < t.text.Length).Select(t => $"{t.Transform.Parent?.Name}/{t.Name}: {t.text}");
            Assert.Empty(cut);
        }
        GameObject.Find("Back")!.GetComponent<Button>()!.Clicked.Raise();
        stage.Frame(2);
        Assert.True((bool?)scripts!.Env!.Globals["left"]);
        Assert.Null(GameObject.FindFirst<Brimhold.Toolkit.Ui.TurntableRotationAnimation>());
        // The program's own pictures aren't there.
        Assert.DoesNotContain(log.WithKinds, l => !l.StartsWith("Plain ") && !l.Contains("\"launch/"));
    }
}
