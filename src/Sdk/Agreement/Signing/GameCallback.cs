using System;
using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

internal static class GameCallback
{
    /// <summary>Reports a failure, and tells the game how something has ended. What the game throws doesn't break the SDK.</summary>
    public static void Tell(string tag, ORNError error, Action callback)
    {
        EventComponent.LogError(error);
        try
        {
            callback();
        }
        catch (Exception e)
        {
            UniformLogger.GameCallbackError(tag, e);
        }
    }
}
