using System;
using Brimhold.Engine;
using ORN.Foundation.Wrappers.Helpers;

namespace Plateform;

public static class ScreenUtils
{
    public static bool Portrait() => Screen.Orientation is ScreenOrientation.Portrait or ScreenOrientation.PortraitUpsideDown;
}

public static class UUIDUtil
{
    public static string GetUUID() => Guid.NewGuid().ToString();
}

/// <summary>Where the phone's system wants files that may be dropped.</summary>
[HiddenFromScripts]
public static class CacheHelper
{
    public static string GetCacheDirAbsolutePath() => new CacheHelperAndroid().GetCacheDirAbsolutePath();
}

/// <summary>Lets the phone's own code fail, to see what is reported of it. Nothing here calls it.</summary>
[HiddenFromScripts]
public static class ExceptionUtils
{
    public static void ThrowNullPointException()
    {
        using var utils = new JavaClass("com.orn.wrapper.util.ExceptionUitls");
        utils.CallStatic("throwNullPointException");
    }

    public static void ThrowNullPointExceptionFromIOS()
    {
    }
}

/// <summary>A stream of events that goes nowhere.</summary>
public class AWSKinesisStream
{
    public AWSKinesisStream(int type)
    {
    }

    public long DiskBytesUsed => 0;

    public void Flush()
    {
    }

    public void PurgeBuffer()
    {
    }

    public void Write(object? eventPacket)
    {
    }
}
