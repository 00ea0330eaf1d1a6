using System;
using System.IO;
using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Game.ScriptApi;
using Brimhold.Pack;
using Brimhold.Toolkit.Settings;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.ScriptApi;

public sealed class BattleEngineTests : IDisposable
{
    private readonly string folders = Directory.CreateTempSubdirectory("brimhold-battle-").FullName;
    private readonly EngineHost host;
    private readonly ContentFolder content = new();
    private readonly LogLines log = new();

    public BattleEngineTests()
    {
        host = new EngineHost(new HostOptions { Graphics = false, Offscreen = true, DataFolder = folders + "/data", ContentFolder = folders + "/content" });
    }

    public void Dispose()
    {
        log.Dispose();
        content.Dispose();
        host.Dispose();
        Directory.Delete(folders, true);
    }

    [Fact]
    public void TheBattleEngineLogsThroughFunctionsThatStayAlive()
    {
        LuaHelper.SetBattleLogCallback();
        LuaHelper.SetupSendMsgToPlayer();
        LuaHelper.SetupNotifyBattleResult();
        GC.Collect();
        GC.WaitForPendingFinalizers();
        Assert.False(LuaHelper.InitBattlePlugin("nowhere", false));
        Assert.Contains(log.Lines, static l => l.StartsWith("Battle Log: [Fatal]:[", StringComparison.Ordinal) && l.Contains("] [0]No rules"));
        Assert.Contains(log.Lines, static l => l.EndsWith("!!! path = nowhere", StringComparison.Ordinal));
    }

    [Fact]
    public void BattleFilesAreLaidOutOnceForEachSignature()
    {
        var folder = Folders.PersistentData + "/config";
        var wanted = new BattleConfigPathCollect { ConfigSignature = "a", DirectoryPaths = ["rules/troops"] };
        wanted.ConfigFilePaths["Troops"] = "rules/troops/all.txt";
        GameConfig.Instance.battleConfigPathCollect = wanted;

        // The bundle is missing: the next call must try again.
        LuaHelper.BattleEngineConfigInit();
        Assert.Empty(Directory.GetFiles(folder, "*", SearchOption.AllDirectories));
        content.Write("config/battleconfig/Troops.txt", "archers");
        content.Write("config/battleconfig/Other.txt", "unused");
        Packer.Run(content.Path, Folders.PackagedContent, null);
        LuaHelper.BattleEngineConfigInit();
        Assert.Equal([folder + "/rules/troops/all.txt"], Directory.GetFiles(folder, "*", SearchOption.AllDirectories));

        File.WriteAllText(folder + "/rules/troops/all.txt", "kept");
        LuaHelper.BattleEngineConfigInit();
        Assert.Equal("kept", File.ReadAllText(folder + "/rules/troops/all.txt"));
        wanted.ConfigSignature = "b";
        LuaHelper.BattleEngineConfigInit();
        Assert.Equal("archers", File.ReadAllText(folder + "/rules/troops/all.txt"));

        wanted.ConfigSignature = "c";
        wanted.ConfigFilePaths["Troops"] = "../out.txt";
        Assert.Throws<InvalidDataException>(LuaHelper.BattleEngineConfigInit);
    }
}
