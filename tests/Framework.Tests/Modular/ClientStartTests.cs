using System;
using System.Collections;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Text;
using System.Threading;
using Brimhold.Engine;
using Quarn;
using Quarn.Modular;
using Quarn.Modular.Database;
using Quarn.Modular.Job;
using Quarn.Runtime;
using Quarn.Runtime.Driving.Time;
using Quarn.Runtime.Logging;
using Quarn.Runtime.Util;
using Xunit;

namespace Brimhold.Framework.Tests.Modular;

/// <summary>The framework's parts together, as a client uses them from its first frame on.</summary>
public sealed class ClientStartTests
{
    private sealed class Builder(Behaviour owner, params Type[] modules) : AbsCoreBuilder
    {
        protected override void Create() => owner.StartRoutine(Build());

        private IEnumerator Build()
        {
            foreach (var module in modules)
            {
                AddModule(module);
                yield return null;
            }
            mCore.Init();
            mCore.Inject();
            yield return StartModule(() => Log.Info("frame {0}", Brimhold.Engine.Time.FrameCount));
            OnCreated?.Invoke(mCore);
        }
    }

    public sealed class Client : Behaviour
    {
        public Core? Core;

        protected override void Awake() =>
            new Builder(this, typeof(DatabaseModule), typeof(AsyncJobSystem), typeof(Town)).Run(core => Core = core);

        protected override void Update() => Core?.Update(Brimhold.Engine.Time.DeltaTime);
    }

    public sealed class Town : UpdateModule, IThread
    {
        public readonly List<string> News = [];
        public int Harvest;

        [Autowired] private readonly AsyncJobSystem? jobs = null;

        protected override void OnStart()
        {
            TimerManager.Instance.AddTimer(0.1f, _ => News.Add("timer"), 2);
            jobs!.AddThread(this, 0, null);
            UserDataManager.SetInt("visits", UserDataManager.GetInt("visits") + 1);
        }

        public int GetThread() => 1;

        public bool OnThreadUpdate(float fFrame, IJobTakeData? takeData)
        {
            Thread.Sleep(5);
            Harvest = 7;
            return false;
        }

        public void OnThreadComplete(IJobTakeData? takeData) => News.Add($"harvest {Harvest} {MainThread.IsCurrent}");
    }

    [Fact]
    public void ModulesStartOnePerFrameAndWorkTogether()
    {
        using var stage = new Stage();
        LogManager.Init();
        LogManager.Configure(Encoding.UTF8.GetBytes("""
            <log4net>
              <appender name="file" type="Quarn.Runtime.Logging.Appender.UnityFileAppender">
                <file value="client.txt" /><layout type="log4net.Layout.PatternLayout" value="%message%newline" />
              </appender>
              <root><level value="INFO" /><appender-ref ref="file" /></root>
            </log4net>
            """));
        for (var run = 1; run <= 2; run++) // the second after a return to the login scene
        {
            var client = new GameObject("Client").AddComponent<Client>();
            var town = Quarn.Modular.Ioc.IoCRepository.Instance.Get<Town>();
            Assert.Null(town);
            stage.Until(() => (town = Quarn.Modular.Ioc.IoCRepository.Instance.Get<Town>())?.News.Count >= 3);
            Assert.Equal(["harvest 7 True", "timer", "timer"], town!.News.Order());
            Assert.Equal(run, UserDataManager.GetInt("visits"));
            client.Core!.Dispose();
            EngineObject.DestroyNow(client.GameObject);
            SingletonManager.Instance.DestorySingletons();
        }
        LogManager.Destroy();
        var frames = File.ReadAllLines(Folders.TemporaryCache + "/Logs/client.txt").Where(l => l.StartsWith("frame")).Select(l => int.Parse(l[6..])).ToArray();
        Assert.Equal(6, frames.Length);
        Assert.Equal([frames[0], frames[0] + 1, frames[0] + 2], frames[..3]);
        Assert.True(File.Exists(Folders.PersistentData + "/database.db"));
    }
}
