namespace Brimhold.Engine;

/// <summary>
/// How much the sound device holds ready: little, so that a touch is heard at once, and more after it has run dry, as it does on a busy machine.
/// </summary>
internal sealed class SoundReserve
{
    private const int Step = 50, Most = 150;
    /// <summary>While a device starts, it fetches when it likes.</summary>
    private const int FirstFetches = 10;

    private int fetches;
    private double lastFetch;

    public int Milliseconds { get; private set; } = Step;

    /// <summary>The device fetches what it lacks.</summary>
    /// <param name="now">Milliseconds of any clock.</param>
    /// <param name="full">How long it plays once it is full.</param>
    /// <returns>true when it had run dry and may hold more from now on</returns>
    public bool Fetch(double now, double full)
    {
        var dry = ++fetches > FirstFetches && now - lastFetch > full;
        lastFetch = now;
        if (!dry || Milliseconds == Most)
            return false;
        Milliseconds += Step;
        return true;
    }

    /// <summary>The device stands still until the next fetch.</summary>
    public void Rest() => fetches = 0;
}
