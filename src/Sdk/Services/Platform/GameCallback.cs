using System;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Services;

/// <summary>Keeps failures of the game's callbacks out of the SDK.</summary>
internal static class GameCallback
{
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
