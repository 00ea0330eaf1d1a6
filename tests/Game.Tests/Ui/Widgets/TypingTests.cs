using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Ui;
using OpenScripts.GameApp.UIComponent.UIInputField;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public class TypingTests
{
    private sealed class Phone : MobileInputFiledListener
    {
        public float Height;
        public bool IsOpen;

        protected override bool IsKeyboardVisible => IsOpen;

        protected override float _GetKeyboardHeight() => Height;
    }

    [Fact]
    public void TheKeyboardsHeightIsToldOnceItHasSettled()
    {
        using var stage = new UiStage();
        using var host = new LuaHost();
        host.Run("heard = ''", "test");
        LuaEventMgr.Instance.RegisterFunc((int)LuaEventDefine.LUA_KeyBoardHeight,
            (LuaFunction)host.Run("return function(height) heard = heard .. string.format('%d ', height) end", "test")[0]!);
        var phone = UiStage.Add<RectTransform>(stage.Canvas, "field", 0, 0, 100, 40).GameObject.AddComponent<Phone>();
        stage.Frame(3);
        phone.IsOpen = true;
        foreach (var height in (float[])[100, 300, 600, 600, 600, 600, 640, 640, 640])
        {
            phone.Height = height;
            stage.Frame();
        }
        Assert.Equal("600 640 ", host.Globals["heard"]);
        phone.IsOpen = false;
        stage.Frame(3);
        phone.IsOpen = true;
        stage.Frame(3);
        Assert.Equal("600 640 0 640 ", host.Globals["heard"]);
        LuaEventMgr.Instance.Destroy();
    }

    [Fact]
    public void NamesHaveLettersAndDigits()
    {
        using var stage = new UiStage();
        var field = UiStage.Add<InputField>(stage.Canvas, "name", 0, 0, 400, 40);
        field.Validation = (_, _, _) => '?'; // the last check decides
        field.GameObject.AddComponent<NameInputField>();
        stage.Frame();
        Assert.Equal("aZé7ñ中", string.Concat("aZé7 _-😀３ñ中!".Where(c => field.Validation("", 0, c) != '\0')));
    }
}
