using System.Runtime.CompilerServices;
using Brimhold.Engine;
using ORN.Base.Foundation.Platform;
using ORN.Debugger;

namespace ORN.Core;

/// <summary>
/// Names the platform and brings in the classes of its native side before anything else of the SDK runs. Every class that differs by
/// platform chooses its variant for good at its first use, whoever comes first.
/// </summary>
internal static class SdkStart
{
#pragma warning disable CA2255 // A part of one program, not a library for others.
    [ModuleInitializer]
#pragma warning restore CA2255
    internal static void Run()
    {
        JavaClasses.AddFrom(typeof(SdkStart).Assembly);
        ORNPlatformActivator.Init(ORNPlatform.Android);
        MainThread.Post(DORNGlobalGameObject.InitializeOnLoad);
    }
}
