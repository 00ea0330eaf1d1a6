using Quarn.Runtime;

namespace Brimhold.Engine.Tests;

public sealed partial class Stage
{
    static partial void EndGame() => SingletonManager.Instance.DestorySingletons();
}
