using System;
using System.Collections.Generic;
using System.Runtime.CompilerServices;
using Brimhold.Engine;
using Quarn;
using Quarn.Base;
using Quarn.Modular.Ioc;
using Quarn.Runtime;
using Quarn.Runtime.Logic;
using Xunit;

namespace Brimhold.Framework.Tests.Modular;

public sealed class RepositoryTests : IDisposable
{
    private interface IService;

    private sealed class Service : IService, IInit
    {
        public int Inits;
        public void Init() => Inits++;
    }

    private sealed class Inner
    {
        [Autowired] public Service? service;
        [Autowired] public List<int>? numbers;
    }

    private class Base : IInjectHandle
    {
        [Autowired] protected Service? inherited;
        public int Done;

        public Service? Inherited => inherited;

        // Filling one object from within another's injection must not cut that one short.
        public void OnInjectDone()
        {
            Done++;
            IocHelper.InjectIocContext(new Inner());
        }
    }

    private sealed class Outer : Base
    {
        [Autowired] private readonly Service? own = null;
        public Service? unmarked;

        public Service? Own => own;
    }

    private class Single : TSingleton<Single>
    {
        public static readonly List<string> Calls = [];
        public static bool Fails;
        public readonly int Number = ++made;
        private static int made;

        protected override void OnInit() => Calls.Add($"init {ReferenceEquals(Instance, this)}");

        protected override void OnDispose()
        {
            Calls.Add($"dispose {IoCRepository.Instance.Get<IService>() != null}");
            if (Fails)
                throw new InvalidOperationException("can't end");
        }
    }

    private sealed class Other : TSingleton<Other>
    {
        protected override void OnDispose() => Single.Calls.Add("other");
    }

    /// <summary>Asks for another singleton while it ends.</summary>
    private sealed class Parting : TSingleton<Parting>
    {
        protected override void OnDispose() => _ = Other.Instance;
    }

    public sealed class Live : MonoSingleton<Live>
    {
        public int Inits, Disposals;
        protected override void OnInit() => Inits++;
        protected override void OnDispose() => Disposals++;
    }

    public sealed class Once : MonoBase
    {
        public int Inits;
        protected override void OnInit() => Inits++;
        public void Early() => Init();
    }

    public RepositoryTests()
    {
        Single.Calls.Clear();
        Single.Fails = false;
    }

    public void Dispose() => SingletonManager.Instance.Dispose();

    [Fact]
    public void ServicesAreFoundUnderTheirTypeAndMadeOnDemand()
    {
        var repository = IoCRepository.Instance;
        Service a = new(), b = new();
        repository.Bind<IService>(a);
        repository.Bind<IService>(b);
        Assert.Same(b, repository.Get<IService>());
        Assert.Same(b, repository.Create(typeof(IService), typeof(Service)));
        repository.UnBind<IService>();
        repository.UnBind<IService>();
        Assert.Null(repository.Get<IService>());

        repository.Bind<IService>(null);
        var made = Assert.IsType<Service>(repository.Create(typeof(IService), typeof(Service)));
        Assert.Same(made, repository.Create(typeof(IService), typeof(Service)));
        Assert.Equal(1, made.Inits);
    }

    [Fact]
    public void InjectionFillsMarkedFieldsOneByOne()
    {
        var outer = new Outer();
        IocHelper.InjectIocContext(outer);
        Assert.Equal(2, outer.Done);
        Assert.NotNull(outer.Own);
        Assert.Same(outer.Own, outer.Inherited);
        Assert.Equal(1, outer.Own.Inits);
        Assert.Null(outer.unmarked);
    }

    [Fact]
    public void ASingletonLivesFromItsFirstReadToItsEnd()
    {
        var first = Single.Instance;
        Assert.Same(first, Single.Instance);
        first.Dispose();
        Assert.Same(first, Single.Instance);
        Assert.Equal(["init True", "dispose False", "init True"], Single.Calls);
        new Single().Destroy(); // made by other means: the real one stays
        Assert.Same(first, Single.Instance);
        first.Destroy();
        first.Destroy();
        Assert.NotEqual(first.Number, Single.Instance.Number);
    }

    [Fact]
    public void ASingletonThatHasEndedIsLetGo()
    {
        using var stage = new Stage();
        [MethodImpl(MethodImplOptions.NoInlining)]
        static WeakReference[] LiveAndEnd()
        {
            var (single, live) = (Single.Instance, Live.Instance);
            single.Destroy();
            live.Destroy();
            return [new(single), new(live)];
        }
        var ended = LiveAndEnd();
        stage.Frame();
        GC.Collect();
        Assert.DoesNotContain(ended, e => e.IsAlive);
    }

    [Fact]
    public void AllSingletonsEndInOrderTheRepositoryLastAlsoWhenOneFails()
    {
        IoCRepository.Instance.Bind<IService>(new Service());
        var (single, other) = (Single.Instance, Other.Instance);
        Single.Calls.Clear();
        Single.Fails = true;
        SingletonManager.Instance.DestorySingletons();
        Single.Fails = false;
        Assert.Equal(["dispose True", "other"], Single.Calls);
        Assert.NotSame(single, Single.Instance);
        Assert.NotSame(other, Other.Instance);
        Assert.Null(IoCRepository.Instance.Get<IService>());
    }

    [Fact]
    public void ASingletonThatAnotherOnesEndBringsBackEndsNextTime()
    {
        _ = Other.Instance;
        _ = Parting.Instance;
        SingletonManager.Instance.DestorySingletons();
        var back = Other.Instance;
        SingletonManager.Instance.DestorySingletons();
        Assert.NotSame(back, Other.Instance);
    }

    [Fact]
    public void AComponentSingletonHasAnObjectOfItsOwnThatSurvivesScenes()
    {
        using var stage = new Stage();
        Assert.False(Live.HasInstance());
        var live = Live.Instance;
        Assert.Equal(typeof(Live).FullName, live.GameObject.Name);
        Assert.True(SceneManager.IsKept(live.GameObject));

        var second = new GameObject().AddComponent<Live>();
        Assert.Same(live, Live.Instance);
        EngineObject.DestroyNow(second.GameObject);
        Assert.Same(live, Live.Instance);
        Assert.Equal((1, 0, 0, 0), (live.Inits, live.Disposals, second.Inits, second.Disposals));

        live.Destroy();
        Assert.Equal(1, live.Disposals);
        Assert.False(Live.HasInstance());

        var root = new GameObject("Root");
        var below = new GameObject("Below");
        below.Transform.SetParent(root.Transform);
        below.AddComponent<Live>();
        Assert.Same(root.Transform, below.Transform.Parent);
        Assert.False(SceneManager.IsKept(root));
        SceneManager.KeepAcrossScenes(root);
        Assert.True(SceneManager.IsKept(below));
        EngineObject.DestroyNow(root);
        Assert.False(Live.HasInstance());

        var once = new GameObject().AddComponent<Once>();
        once.Early();
        Assert.Equal(1, once.Inits);
    }
}
