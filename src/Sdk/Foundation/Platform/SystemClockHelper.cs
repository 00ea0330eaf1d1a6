/*
 * Reads the wall clock and a steadily running clock through one helper, selected when the class is
 * first used. Android asks Java's clocks, the iOS helper answers 0 to both, and the remaining
 * platforms use the SDK's timestamp and the engine's running time. The two clocks start from
 * different points, so only readings of the same one can be subtracted.
 */
using Brimhold.Engine;
using ORN.Base.Foundation.Platform;
using ORN.Core;

namespace ORN.Foundation.Wrappers.Helpers;

public interface ISystemClockHelper
{
    long CurrentTimeMillis();
    long ElapsedRealtime();
}

/// <summary>The platform's clocks in milliseconds.</summary>
public static class SystemClockHelper
{
    private static readonly ISystemClockHelper systemClockHelper = ORNPlatformActivator.SelectInstance<ISystemClockHelper>(
        new SystemClockHelperAndroid(), new SystemClockHelperIOS(), new SystemClockHelperOther(), new SystemClockHelperOther(), new SystemClockHelperOther())!;

    /// <summary>Unix time.</summary>
    public static long CurrentTimeMillis() => systemClockHelper.CurrentTimeMillis();

    /// <summary>Runs on evenly, whatever is done to the wall clock.</summary>
    public static long ElapsedRealtime() => systemClockHelper.ElapsedRealtime();
}

public sealed class SystemClockHelperAndroid : ISystemClockHelper
{
    private readonly JavaClass system = new("java.lang.System"), clock = new("android.os.SystemClock");

    public long CurrentTimeMillis() => system.CallStatic<long>("currentTimeMillis");
    /// <summary>
    /// Counts from the start of the device, time asleep included, so a reading means nothing after
    /// a reboot.
    /// </summary>
    public long ElapsedRealtime() => clock.CallStatic<long>("elapsedRealtime");
}

public sealed class SystemClockHelperIOS : ISystemClockHelper
{
    public long CurrentTimeMillis() => 0;
    public long ElapsedRealtime() => 0;
}

public sealed class SystemClockHelperOther : ISystemClockHelper
{
    public long CurrentTimeMillis() => ORNSDKContext.GetNowTimeStampMillisecond();
    /// <summary>
    /// Turns seconds into whole milliseconds and cuts off the rest: 12.3456 gives 12345.
    /// </summary>
    public long ElapsedRealtime() => (long)((float)Time.RealTime * 1000);
}
