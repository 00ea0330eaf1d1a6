using System;
using System.IO;
using Brimhold.Realm.Messages;
using Brimhold.Realm.Servers;
using Xunit;

namespace Brimhold.Game.Tests.Realm;

/// <summary>The tokens with which players come from the login server.</summary>
public sealed class HandoversTests : IDisposable
{
    private const int Ashford = 1, Ravenmoor = 2;

    private readonly string folder = Directory.CreateTempSubdirectory("brimhold-handovers-").FullName;

    public void Dispose() => Directory.Delete(folder, true);

    /// <summary>On a bad line a player gives up and logs in anew. What he had asked for first may arrive when he is in the game already.</summary>
    [Fact]
    public void ATokenThatNobodyEntersWithTakesNobodysPlace()
    {
        var records = new Records(folder);
        var handovers = new Handovers(records);
        string given = handovers.Make("Ann", Ashford), used = handovers.Make("Ann", Ashford), late = handovers.Make("Ann", Ravenmoor);
        Assert.Equal(("Ann", Outcome.Ok), handovers.Find(used, Ashford));
        Assert.Equal(("", Outcome.Replaced), handovers.Find(given, Ashford));
        Assert.Equal(("", Outcome.TokenRefused), handovers.Find(late, Ashford));
        Assert.Equal(("Ann", Outcome.Ok), handovers.Find(used, Ashford));

        // Another device, after the realm has been started again.
        handovers = new Handovers(records);
        Assert.Equal(("Ann", Outcome.Ok), handovers.Find(late, Ravenmoor));
        Assert.Equal(("", Outcome.Replaced), handovers.Find(used, Ashford));
        Assert.Equal(("Ann", Outcome.Ok), handovers.Find(handovers.Make("Ann", Ashford), Ashford));
    }
}
