using System;
using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Services;

/// <summary>Keeps failures of the game's callbacks out of the SDK.</summary>
internal static class GameCallback
{
    /// <summary>Reports a failure, and tells the game how something has ended.</summary>
    public static void Tell(string tag, ORNError error, Action callback)
    {
        EventComponent.LogError(error);
        Run(tag, callback);
    }

    public static void Run(string tag, Action call)
    {
        try
        {
            call();
        }
        catch (Exception e)
        {
            UniformLogger.GameCallbackError(tag, e);
        }
    }
}
