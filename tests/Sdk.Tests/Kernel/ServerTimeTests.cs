using System;
using System.Collections.Generic;
using System.IO;
using ORN.Core.Components;
using ORN.Framework.VO;
using ORN.Modules.AppConf.Internal;
using Xunit;

namespace Brimhold.Sdk.Tests.Kernel;

public sealed class ServerTimeTests : IDisposable
{
    private readonly Stage stage = new();
    private readonly ServerTime time = new();

    public void Dispose() => stage.Dispose();

    private void Ask(int timeout = 10_000)
    {
        var isOver = false;
        time.SyncServerTime(timeout);
        time.WhenSettled(() => isOver = true);
        stage.Until(() => isOver);
    }

    private static void IsAbout(long expected, long value) => Assert.InRange(value, expected, expected + 5000);

    [Fact]
    public void ServersAreAskedInTurnUntilOneAnswersAndThenForAWhileNoMore()
    {
        var asked = new List<string>();
        time.AskServer = (server, _) =>
        {
            asked.Add(server);
            return asked.Count < 5 ? throw new IOException("on purpose") : 5_000_000;
        };
        for (var i = 0; i < 4; i++)
        {
            Ask();
            Assert.False(time.IsSynchronizedServerTime());
        }
        Ask();
        IsAbout(5_000_000, time.GetSeverTimestamp());
        Ask();
        Assert.Equal(5, asked.Count);
        Assert.Equal(3, new HashSet<string>(asked).Count);
        Assert.Equal(asked[2], asked[4]);
    }

    [Fact]
    public void ANameThatIsLookedUpForeverEndsWithTheTimeOut()
    {
        using var never = new System.Threading.ManualResetEventSlim();
        time.AskServer = (_, _) =>
        {
            never.Wait();
            return 1;
        };
        Ask(50);
        Assert.False(time.IsSynchronizedServerTime());
        never.Set();
    }

    [Fact]
    public void TheConfigurationsTimeCountsUnlessItIsAnOldCopys()
    {
        void Load(long seconds, bool isBackup)
        {
            var moment = new ORNEasternStandardTime();
            moment.InitWithTimestampOfSecond(seconds);
            time.OnNotification(new ORNNotification(NotificationNames.PrimaryAppConfLoaded,
                new PrimaryAppConfigLoadedEvent { RequestTime = 3000, EasternStandardTime = moment, AppConfInternal = new AppConfInternal { isBackups = isBackup } }, null, null));
        }
        Load(7000, true);
        Assert.False(time.IsSynchronizedServerTime());
        Load(7000, false);
        IsAbout(7_001_500, time.GetSeverTimestamp());
        for (var i = 0; i < 3000; i++)
            time.AppendLogInfo("something that is often written");
        Assert.InRange(time.GetLogContent().Length, 1000, 20_000);
    }
}
