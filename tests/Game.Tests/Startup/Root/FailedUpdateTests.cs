using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Realm;
using Xunit;

namespace Brimhold.Game.Tests.Startup;

/// <summary>An update that fails says what the player can do.</summary>
public sealed class FailedUpdateTests(PackedSample sample) : IClassFixture<PackedSample>
{
    [Theory]
    [InlineData(RealmFault.Refuse, "applicationConfig", "Check your connection")]
    [InlineData(RealmFault.Short, "applicationConfig", "is damaged")]
    [InlineData(RealmFault.Cut, ".bundle", "Check your connection")]
    [InlineData(RealmFault.Damage, ".bundle", "is damaged")]
    public void TheReasonIsSaid(RealmFault fault, string file, string advice)
    {
        using var stage = new StartStage(sample);
        sample.Release("start/words/en/prefabTextConfig.txt", $"1 | {fault} {file}");
        stage.Server.Faults.Add(fault, file);
        stage.WaitFor(() => Sees(advice), advice);
        stage.Server.Faults.Clear();
        stage.Touch("Try again");
        stage.Touch("Download");
        stage.WaitForLoginScreen();
    }

    private static bool Sees(string text) => GameObject.FindAll<Text>().Any(t => t.text.Contains(text, StringComparison.Ordinal));
}
