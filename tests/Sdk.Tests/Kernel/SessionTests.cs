using System;
using System.IO;
using ORN.Core;
using ORN.Core.Components.Session;
using ORN.Foundation.Helpers;
using Xunit;

namespace Brimhold.Sdk.Tests.Kernel;

/// <summary>The stored login, through restarts, kills and damage.</summary>
public sealed class SessionTests : IDisposable
{
    private readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    private static ORNSession Login(string user, string key)
    {
        var session = new ORNSession();
        session.SetLoginType(ORNLoginType.Guest);
        session.SetUserId(user);
        session.SetAccesskey(key);
        session.SetSSOToken("token of " + user);
        session.SetTimeToVerify(99);
        return session;
    }

    private static (string User, string Key, string Token, long Expiry) Read()
    {
        var read = new SessionLocalStorage().Read();
        return (read.GetUserId(), read.GetAccesskey(), read.GetSSOToken(), read.GetTimeToVerify());
    }

    [Fact]
    public void TheLoginIsThereAgain()
    {
        Assert.Equal(("", "", "", 0), Read());
        new SessionLocalStorage().Write(Login("1", "key 1"));
        Assert.Equal(("1", "key 1", "token of 1", 99), Read());
        Assert.True(new SessionLocalStorage().Read().IsValid());
        for (var i = 0; i < 5; i++)
            Assert.DoesNotContain("key 1", File.ReadAllText(ORNSDKContext.DataPathAppend("VITAL" + i)));
    }

    [Fact]
    public void AKillDuringASwitchOfAccountsNeverMixesTwoPlayers()
    {
        for (var user = 2; user < 30; user++)
        {
            new SessionLocalStorage().Write(Login("1", "key 1"));
            // Killed after the first of the two parts.
            LocalStorage.WriteString("orn.sdk.account.ornid", $"{user}");
            Assert.Equal(($"{user}", "", "", 99), Read());
        }
    }

    [Fact]
    public void RecordsOfOldVersionsStayGoodAndLeaveNoClearKeys()
    {
        const string clear = "orn.sdk.account.accesskey";
        var store = new SensitiveInformationObfuscator("");
        store.SetIndexSeed("1");
        store.WriteData("""{"accessKey":"old key","SSOToken":null}""");
        LocalStorage.WriteString("orn.sdk.account.ornid", "1");
        Assert.Equal(("1", "old key", "", 0), Read());

        LocalStorage.WriteString(clear, "clear key");
        LocalStorage.WriteString(LocalStorage.ConversionKey(clear), "older key");
        Assert.Equal("clear key", Read().Key);
        Assert.Equal("", LocalStorage.ReadString(clear));
        new SessionLocalStorage().Write(Login("1", "new key"));
        Assert.Equal("new key", Read().Key);
    }

    [Fact]
    public void AClearKeyStaysUntilTheStoreHasIt()
    {
        const string clear = "orn.sdk.account.accesskey";
        LocalStorage.WriteString("orn.sdk.account.ornid", "1");
        LocalStorage.WriteString(clear, "clear key");
        // A folder can't be replaced by a file.
        for (var i = 0; i < 5; i++)
            Directory.CreateDirectory(ORNSDKContext.DataPathAppend("VITAL" + i));
        Assert.Equal(("clear key", "clear key"), (Read().Key, LocalStorage.ReadString(clear)));
        // It never becomes another player's.
        new SessionLocalStorage().Write(Login("2", "key 2"));
        Assert.Equal(("2", "", "", 99), Read());
    }

    [Fact]
    public void DamagedFilesMeanANewLogin()
    {
        new SessionLocalStorage().Write(Login("a", "key"));
        var file = ORNSDKContext.DataPathAppend("VITAL3");
        var whole = File.ReadAllText(file);
        foreach (var damaged in (string[])["", whole[..^3], "?" + whole, new('x', whole.Length)])
        {
            File.WriteAllText(file, damaged);
            Assert.Equal(("a", "", "", 99), Read());
        }
        File.WriteAllText(file, whole);
        Assert.Equal("key", Read().Key);
        File.Delete(ORNSDKContext.DataPathAppend("VITAL0"));
        Assert.Equal("", Read().Key);
    }

    [Theory]
    [InlineData("abc", 4)]
    [InlineData("a", 3)]
    public void TheUsersIdChoosesTheFile(string seed, int file) => Assert.Equal(file, SensitiveInformationObfuscator.GenerateIndex(seed));
}
