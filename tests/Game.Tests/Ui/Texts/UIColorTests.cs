using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Pack;
using Brimhold.Toolkit.Ui;
using Xunit;
using static Brimhold.Toolkit.Ui.UIColorGenDef;
using static Brimhold.Toolkit.Ui.UIGradientGenDef;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class UIColorTests
{
    [Fact]
    public void ColoursAreFoundByTheirGeneratedNames()
    {
        using var content = new ContentFolder();
        using var log = new LogLines();
        content.Write("builtin/ui_color_config.data.json", """
            { "type": "UIColorTable", "fields": { "entries": [
              { "name": "BLUE", "color": "#00FF00" }, { "name": "LIGHTRED", "color": { "r": 1, "g": 0.5, "b": 0, "a": 0.5 } }, { "name": "BLUE", "color": "#0000FF" } ] } }
            """);
        content.Write("builtin/ui_gradient_config.data.json", """
            { "type": "UIGradientTable", "fields": { "entries": [
              { "name": "GRADIENT1", "gradient": { "colorKeys": [{ "color": "#FF0000", "time": 0 }, { "color": "#0000FF", "time": 1 }] } } ] } }
            """);
        var packed = content.Path + "/.packed";
        Packer.Run(content.Path, packed, null);
        using var host = new EngineHost(new HostOptions { Graphics = false, DataFolder = content.Path + "/.data", ContentFolder = packed });
        UIColorUtils.LoadGamePlayerConfig();

        Assert.Equal((Color.Blue, "#0000FF"), (UIColorUtils.GetDefColor(UIColorConfigDef.Def_BLUE), UIColorUtils.GetDefColorStr(UIColorConfigDef.Def_BLUE)));
        Assert.Equal("#FF8000", UIColorUtils.GetDefColorStr(UIColorConfigDef.Def_LIGHTRED));
        Assert.Equal(Color.Red, UIColorUtils.GetDefGradient(UIGradientConfigDef.Def_GRADIENT1).Evaluate(0));
        Assert.Empty(log.Lines);
        Assert.Equal(Color.White, UIColorUtils.GetDefColor(UIColorConfigDef.Def_DARKGREEN));
        Assert.Equal("#FFFFFF", UIColorUtils.GetDefColorStr((UIColorConfigDef)5));
        Assert.Equal(["ui_color_config 中 不存在 Def_DARKGREEN", "ui_color_config 中 不存在 5"], log.Lines);
    }

    [Fact]
    public void TheGeneratedNumbersAreThoseOfTheNames() => Assert.All(
        Enum.GetValues<UIColorConfigDef>().Select(d => ($"{d}", (int)d)).Append(($"{UIGradientConfigDef.Def_GRADIENT1}", (int)UIGradientConfigDef.Def_GRADIENT1)),
        def => Assert.Equal((int)NameHash.Of(def.Item1["Def_".Length..]), def.Item2));
}
