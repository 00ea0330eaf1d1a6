using Brimhold.Engine;
using Quarn.Runtime.Collections;
using Quarn.Runtime.DataCollection;
using Quarn.Runtime.Driving.EC;
using Xunit;

namespace Brimhold.Framework.Tests.Runtime;

public sealed class EntityTests
{
    private class Controller : ControllerBase<string>
    {
        public string Calls = "";
        public override void Init(string context) => Calls += context;
        public override void OnEnter() => Calls += " enter";
        public override void OnExit() => Calls += " exit";
        public override void Dispose() => Calls += " dispose";
        public override void OnGameObjectChange(GameObject? go) => Calls += " object";
    }

    private sealed class Shared : TDataSingleton<Shared>
    {
        protected override void OnLoad()
        {
        }

        protected override void OnUnLoad()
        {
        }
    }

    private sealed class Follower : IContext<string>
    {
        public string Calls = "";
        public void SetContext(string t) => Calls += $"+{t}";
        public void RemoveContext(string t) => Calls += $"-{t}";
    }

    private struct Record
    {
        public int Number;
    }

    [Fact]
    public void AnEntityEntersItsControllersWhenItGetsItsObject()
    {
        var entity = new Entity<string>();
        var controller = new Controller();
        entity.Init("hero");
        Assert.True(entity.AddController(controller));
        var second = new Controller();
        Assert.False(entity.AddController(second));
        entity.OnGameObjectChange(null);
        entity.OnGameObjectChange(null);
        entity.Dispose();
        Assert.Equal(("hero object enter object exit dispose", ""), (controller.Calls, second.Calls));
    }

    [Fact]
    public void SharedDataStaysLoadedWhileSomebodyRefersToIt()
    {
        DataCollection one = new(), two = new();
        one.AddData(Shared.Instance);
        two.AddData(Shared.Instance);
        one.Dispose();
        Assert.True(Shared.Instance.IsLoaded);
        two.Dispose();
        Assert.False(Shared.Instance.IsLoaded);
    }

    [Theory]
    [InlineData(true, "+a-a+b-b")]
    [InlineData(false, "+a-a+a-a+b-b")]
    public void AContextHolderTellsItsFollower(bool filter, string expected)
    {
        var follower = new Follower();
        var holder = new TContext<string>(follower, filter) { Context = "a" };
        holder.Context = "a";
        holder.Context = "b";
        holder.Context = null;
        Assert.Equal(expected, follower.Calls);
    }

    [Fact]
    public unsafe void ARecordIsSharedWithNativeCodeByCopies()
    {
        var shared = new TInteropObject<Record>();
        shared.managedObject.Number = 4;
        Assert.Equal(0, shared.ManagedObject.Number);
        shared.RefreshUnManagerObject();
        Assert.Equal(4, ((Record*)shared.Pointer)->Number);
        ((Record*)shared.Pointer)->Number = 5;
        Assert.Equal((4, 5), (shared.managedObject.Number, shared.ManagedObject.Number));
        shared.RefreshManagerObject();
        shared.Dispose();
        shared.Dispose();
        Assert.Equal((5, 0), (shared.managedObject.Number, shared.Pointer));
    }
}
