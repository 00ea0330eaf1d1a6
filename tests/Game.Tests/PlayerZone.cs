using System;
using Xunit;

namespace Brimhold.Game.Tests;

/// <summary>Moves the player to another time zone for a while.</summary>
internal sealed class PlayerZone : IDisposable
{
    private readonly string? home = Environment.GetEnvironmentVariable("TZ");

    public PlayerZone(string name)
    {
        if (!TimeZoneInfo.TryFindSystemTimeZoneById(name, out _))
            Assert.Skip($"The system doesn't know the time zone {name}");
        Move(name);
    }

    public void Dispose() => Move(home);

    private static void Move(string? name)
    {
        Environment.SetEnvironmentVariable("TZ", name);
        TimeZoneInfo.ClearCachedData();
    }
}
