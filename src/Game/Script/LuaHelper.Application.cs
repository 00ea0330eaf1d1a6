using System;

namespace Brimhold.Game.Script;

// The application as a whole: leaving it, its versions, texts and times.
public static partial class LuaHelper
{
    /// <summary>Ends everything that runs and begins anew with the launch screen.</summary>
    public static void ReturnLoginScene() => throw new NotImplementedException();
}
