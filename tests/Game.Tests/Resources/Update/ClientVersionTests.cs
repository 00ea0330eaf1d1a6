using System;
using System.IO;
using Brimhold.Engine;
using Brimhold.Realm;
using Brimhold.Toolkit.Resources;
using Quarn.Modular.Update;
using Xunit;
using static Brimhold.Toolkit.Resources.UpdateEventType;

namespace Brimhold.Game.Tests.Resources;

public class ClientVersionTests
{
    [Theory]
    [InlineData("1.2", "1.2.0", true)]
    [InlineData("1.2.0", "1.2", false)]
    [InlineData("1.9.9", "1.10", true)]
    [InlineData("1.3.0", "1.3.0", false)]
    [InlineData("", "", true)]
    [InlineData("1.0", "", false)]
    [InlineData("1.0", "soon", false)]
    [InlineData("soon", "1.0", true)]
    public void VersionsAreComparedNumberByNumber(string old, string other, bool isOlder) => Assert.Equal(isOlder, VersionUtil.VersionCompare(old, other));

    [Fact]
    public void TheRealmSaysWhichClientsMayPlay()
    {
        using var stage = new UpdateStage(new() { ["a/One.txt"] = "one" });
        stage.Content.Write("new.apk", new byte[12_345]);
        File.Copy($"{stage.Content.Path}/new.apk", $"{stage.Published}/new.apk");
        var cases = new (string Client, string Force, string Min, bool Store, string Url, UpdateEventType Result)[]
        {
            ("1.0.5", "1.0.6", "", false, "https://store.example/new.apk", APP_VER_NEED_UPDATE),
            ("1.0.5", "1.0.6", "", true, "", APP_VER_JUMP_STORE),
            ("1.0.5", "1.0.5", "1.1", false, "", APP_VER_NEED_MINTIP),
            ("1.2", "1.2.0", "", true, "", APP_VER_JUMP_STORE),
            ("1.0.5", "", "", true, "", APP_VER_CHECK_FINISH),
            ("1.0.5", "new", "one", true, "", APP_VER_CHECK_FINISH),
            ("1.0.5", "1.0.6", "", false, "https://store.example/none.apk", APP_VER_ERROR_DOWN),
            ("1.0.5", "1.0.6", "", false, "http://store.example/new.apk", APP_VER_ERROR_DOWN),
        };
        foreach (var (client, force, min, store, url, result) in cases)
        {
            stage.Configure(c => (c.appForceVersion, c.appMinVersion, c.jumpAppStore, c.appUrl) = (force, min, store, url));
            Assert.Equal(result, stage.Client.CheckVersion(client));
        }
        Assert.Equal(12_345, stage.Client.Application.GetUpdateAppSize());

        // In the middle of the game only the answer counts.
        stage.Configure(c => c.resVersion = "1.0.9");
        var steps = stage.Client.Steps.Count;
        const string Realm = "https://config.example";
        foreach (var (address, content, isNewer) in new[] { (Realm, "1.0.8", true), (Realm, "1.0.9", false), ("", "1.0.8", false), ("http://config.example", "1.0.8", false) })
        {
            bool? answer = null;
            stage.Client.Application.CheckVersionWhenPlay(address, "1.0.6", content, value => answer = value, false);
            stage.Client.WaitUntil(() => answer != null);
            Assert.Equal(isNewer, answer);
        }
        Assert.Equal(steps, stage.Client.Steps.Count);
    }

    [Fact]
    public void OnASlowLineTheConfigurationHasMoreTimeThanOtherAnswers()
    {
        using var stage = new UpdateStage(new() { ["a/One.txt"] = "one" });
        stage.Configure(config => config.appUrl = new string('a', 36_000)); // takes longer than three seconds
        stage.Server.Faults.Add(RealmFault.Slow, "applicationConfig");
        Assert.Equal(APP_VER_CHECK_FINISH, stage.Client.CheckVersion("1.0.5"));
    }

    [Theory]
    [InlineData(30, "content://game.brimhold.client.FileProvider", 0x10000000 | 1 | 2)]
    [InlineData(23, "file://", 0x10000000)]
    [InlineData(0, null, 0)]
    public void ANewClientIsDownloadedAndHandedToTheInstaller(int system, string? address, int flags)
    {
        using var stage = new UpdateStage(new() { ["a/One.txt"] = "one" });
        var package = new byte[300_000];
        Random.Shared.NextBytes(package);
        File.WriteAllBytes($"{stage.Published}/new.apk", package);
        File.WriteAllBytes(UpdateConfig.APK_DOWNLOAD_PATH, package[..100_000]);
        stage.Configure(c => (c.appForceVersion, c.jumpAppStore, c.appUrl) = ("2.0", false, "https://store.example/new.apk"));
        var phone = system > 0 ? new FakePhone(system) : null;
        try
        {
            Assert.Equal(APP_VER_NEED_UPDATE, stage.Client.CheckVersion("1.0"));
            // This answer begins with the first byte although only the rest was asked for, and ends half-way.
            stage.Server.Faults.Add(RealmFault.Cut, "new.apk", 1);
            stage.Client.Application.RunAppUpdate();
            stage.Client.WaitUntil(() => stage.Client.Steps[^1] == APP_VER_ERROR_DOWN);
            Assert.Equal(package[..150_000], File.ReadAllBytes(UpdateConfig.APK_DOWNLOAD_PATH));

            Assert.Equal(APP_VER_NEED_UPDATE, stage.Client.CheckVersion("1.0"));
            stage.Client.Application.RunAppUpdate();
            stage.Client.WaitUntil(() => stage.Client.Steps[^1] == APP_VER_ERROR_INSTALL || FakePhone.Finished);

            Assert.Equal(package, File.ReadAllBytes(UpdateConfig.APK_DOWNLOAD_PATH));
            Assert.Equal(system > 0 ? APP_VER_INSTALL_APK : APP_VER_ERROR_INSTALL, stage.Client.Steps[^1]);
            if (system > 0)
                Assert.Equal((address + UpdateConfig.APK_DOWNLOAD_PATH, "application/vnd.android.package-archive", flags), FakePhone.Started);
        }
        finally
        {
            phone?.Dispose();
        }
    }

    /// <summary>The classes of a phone's system that a new client is installed with.</summary>
    private sealed class FakePhone : IDisposable
    {
        public FakePhone(int system)
        {
            (SystemVersion.SDK_INT, Finished, Started) = (system, false, default);
            JavaClasses.Add(GameActivity.PlayerClass, typeof(Player));
            JavaClasses.Add("android.content.Intent", typeof(Intent));
            JavaClasses.Add("android.os.Build$VERSION", typeof(SystemVersion));
            JavaClasses.Add("android.support.v4.content.FileProvider", typeof(FileProvider));
            JavaClasses.Add("android.net.Uri", typeof(FileProvider));
        }

        public static bool Finished { get; private set; }
        public static (string, string, int) Started { get; private set; }

        public void Dispose()
        {
            Finished = false;
            JavaClasses.AddFrom(typeof(JavaClasses).Assembly);
        }

        public static class Player
        {
            public static readonly PlayerActivity currentActivity = new();
        }

        public sealed class PlayerActivity
        {
            public void startActivity(Intent intent) => Started = (intent.Data, intent.Kind, intent.Flags);
            public void finish() => Finished = true;
        }

        public sealed class Intent(string action)
        {
            public const string ACTION_VIEW = "android.intent.action.VIEW";
            public const int FLAG_ACTIVITY_NEW_TASK = 0x10000000, FLAG_GRANT_READ_URI_PERMISSION = 1, FLAG_GRANT_WRITE_URI_PERMISSION = 2;

            public string Data = "", Kind = "";
            public int Flags;

            public Intent setFlags(int flags)
            {
                Assert.Equal(ACTION_VIEW, action);
                Flags = flags;
                return this;
            }

            public Intent addFlags(int flags)
            {
                Flags |= flags;
                return this;
            }

            public Intent setDataAndType(JavaUri data, string kind)
            {
                (Data, Kind) = (data.Text, kind);
                return this;
            }
        }

        public static class SystemVersion
        {
            public static int SDK_INT;
        }

        public static class FileProvider
        {
            public static JavaUri getUriForFile(PlayerActivity activity, string authority, JavaFile file) => new($"content://{authority}{file.getAbsolutePath()}");
            public static JavaUri fromFile(JavaFile file) => new($"file://{file.getAbsolutePath()}");
        }

        public sealed record JavaUri(string Text);
    }
}
