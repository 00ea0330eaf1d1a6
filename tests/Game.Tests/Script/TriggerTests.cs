using Brimhold.Engine;
using Brimhold.Toolkit.Script;
using Xunit;

namespace Brimhold.Game.Tests.Script;

public class TriggerTests
{
    [Fact]
    public void AScriptHearsWhoComesIntoAnArea()
    {
        using var stage = new Stage();
        using var host = new LuaHost();
        var area = new GameObject("area", typeof(BoxCollider2D), typeof(LuaTrigger2D));
        area.GetComponent<BoxCollider2D>()!.IsTrigger = true;
        LuaTable Table(string text) => (LuaTable)host.Run("return " + text, "test")[0]!;
        GameObject Add(string name, LuaTable? table)
        {
            var made = new GameObject(name, typeof(BoxCollider2D));
            made.Transform.Position = new Vector3(50, 0, 0);
            if (table is not null)
                made.AddComponent<MonoLua>().lua = table;
            return made;
        }

        var (guest, stone) = (Add("guest", Table("{ name = 'guest' }")), Add("stone", null));
        var trigger = area.GetComponent<LuaTrigger2D>()!;
        // Without the function nobody minds.
        trigger.Bind(Table("{}"));
        Enter();
        trigger.Bind(Table("{ name = 'area', OnTriggerEnter2D = function(me, other) heard = (heard or '') .. me.name .. '<' .. other.name .. ' ' end }"));
        Enter();
        Enter();
        Assert.Equal("area<guest area<guest ", host.Globals["heard"]);
        EngineObject.DestroyNow(area);
        EngineObject.DestroyNow(guest);

        void Enter()
        {
            foreach (var place in (float[])[0, 50])
            {
                guest.Transform.Position = stone.Transform.Position = new Vector3(place, 0, 0);
                stage.Frame(4);
            }
        }
    }
}
