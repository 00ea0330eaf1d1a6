/*
 * Checks how a playing cutscene finds the actor of a group: through the binder id that an object
 * in the scene carries, or through a Lua function's answer to a custom event. Both tests write a
 * cutscene, play it for a frame and ask the instance by group number, counted from 1.
 */
using System;
using Brimhold.Engine;
using Brimhold.Game.Cutscene;
using Brimhold.Game.Cutscene.Roles;
using Brimhold.Toolkit.Script;
using Framework.AT.Runtime;
using Xunit;

namespace Brimhold.Game.Tests.Cutscene;

/// <summary>Who plays in a group of a cutscene.</summary>
public sealed class ActorTests : IDisposable
{
    private readonly CutsceneStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void AnActorOfTheSceneMayComeLateAndBeReplaced()
    {
        // The group gets binder id 7, which no object carries yet, so the first look finds nobody.
        // The clip of 5 seconds keeps the cutscene playing through the later checks.
        stage.Write("dusk", 7, [new ProbeClip("a", 0, 5)]);
        var playing = stage.Play("dusk");
        stage.Frame();
        Assert.Null(Actor());
        var first = Bind("first");
        Assert.Same(first.GameObject, Actor());
        var second = Bind("second");
        EngineObject.DestroyNow(first.GameObject);
        Assert.Same(second.GameObject, Actor());
        second.SetBindID(8);
        Assert.Null(ObjectBinderUtils.GetBinder(7).GetUniyObject());
        EngineObject.DestroyNow(second.GameObject);
        Assert.False(ObjectBinderUtils.GetBinder(8).IsValid());

        // Asks anew at each call, so a change of binders shows without another frame.
        GameObject? Actor() => playing.GetGroupBindLastCutsceneObject(1)!.GetUniyObject();

        static CutsceneObjectBinder Bind(string name)
        {
            var binder = new GameObject(name).AddComponent<CutsceneObjectBinder>();
            binder.SetBindID(7);
            return binder;
        }
    }

    [Fact]
    public void ScriptsNameTheActorOfOneGroupAndNotOfTheNext()
    {
        using var lua = new LuaHost();
        LuaEventMgr.Instance.RegisterFunc((int)LuaEventDefine.LUA_CallLuaCustomTypeInterface, (LuaFunction)lua.Run(
            """
            heard = ''
            return function(...)
                local type, _, third = ...
                heard = heard .. select('#', ...) .. ' ' .. type .. ' ' .. third .. ','
                if type == 1 then return 1 end
            end
            """, "test")[0]!);
        try
        {
            var hero = new BinderUnityObject(null);
            CutsceneRoleManager.Instance.RemoveAll();
            CutsceneRoleManager.Instance.AddRole(40, hero);
            // Each list becomes a group without a binder id, so the script's answer decides: type
            // 1 brings hero to group 1, type 2 gets no answer and group 2 stays empty.
            stage.Write("dusk", [Custom(1)], [Custom(2)], [new CutsceneCustomClip { customType = 3, baseProp = { duration = 2, repeatCnt = 3 }, inputVariables = Values((1, "5")) }]);
            var playing = stage.Play("dusk");
            stage.Frame();
            Assert.Same(hero, playing.GetGroupBindLastCutsceneObject(1));
            Assert.Null(playing.GetGroupBindLastCutsceneObject(2));
            // The clip's 6.0 equals its duration of 2 times its 3 repeats.
            Assert.Equal("4 1 2.5,4 2 2.5,4 3 6.0,", lua.Run("return heard", "test")[0]);
        }
        finally
        {
            // Both managers are shared instances. This runs before lua is disposed at the end of
            // the method, so the listener goes before its host.
            LuaEventMgr.Instance.RemoveAllListeners();
            CutsceneRoleManager.Instance.RemoveAll();
        }

        static CutsceneCustomEvent Custom(uint type) => new()
        {
            customType = type,
            inputVariables = Values((2, "2.5")),
            outputVariables = Values((8, "0")),
            outputBindTrack = true,
        };

        static Variables Values(params (byte Type, string Text)[] values) => new()
        {
            serializeData = JsonMap.ToJson(new VaribaleSerizlizeData
            {
                items = Array.ConvertAll(values, v => new VaribaleSerizlizeData.Item { type = (EVariableType)v.Type, value = v.Text }),
            }),
        };
    }
}
