using System;
using System.Runtime.InteropServices;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Media;

/// <summary>Called by the native library on the thread that draws.</summary>
[UnmanagedFunctionPointer(CallingConvention.Cdecl)]
public delegate void ENGINE_PLUGIN_RENDER_EVENT(int eventId);

/// <param name="eventType">0 the device has come, 1 it goes, 2 before and 3 after a reset.</param>
[UnmanagedFunctionPointer(CallingConvention.Cdecl)]
public delegate void ENGINE_PLUGIN_DEVICE_EVENT(int eventType);

/// <summary>What the native library gets to call back. It keeps the pointers as long as the process lives.</summary>
[StructLayout(LayoutKind.Sequential)]
[HiddenFromScripts]
public struct InvBridgeInteface
{
    public ENGINE_PLUGIN_RENDER_EVENT? renderEvent;
    public ENGINE_PLUGIN_DEVICE_EVENT? deviceEvent;
}

/// <summary>The native library that draws a phone's films into textures. Where it isn't installed all calls do nothing and answer 0.</summary>
[HiddenFromScripts]
public static class CoreNavtive
{
    public const string CoreDLL = "CorePlus";

    private static InvBridgeInteface ms_InvBI;
    private static bool ms_bInited, isThere;

    public static event Action<int>? OnRenderEventCallback;

    public static void Init()
    {
        if (ms_bInited)
            return;
        ms_bInited = true;
        ms_InvBI = new() { renderEvent = OnRenderEvent, deviceEvent = OnDeviceEvent };
        isThere = NativeLibrary.TryLoad(CoreDLL, typeof(CoreNavtive).Assembly, null, out _);
        if (isThere)
            Library.InitInvBridgeInterface(ref ms_InvBI);
        else
            EngineLog.Warn($"The native library {CoreDLL} isn't installed, so phone films have no picture");
    }

    public static nint GetRenderEventFunc() => isThere ? Library.GetRenderEventFunc() : 0;

    public static void SetVideoJavaClass(int index, int classId)
    {
        if (isThere)
            Library.SetVideoJavaClass(index, classId);
    }

    /// <returns>8 OpenGL ES 2.0, 11 OpenGL ES 3.0, 17 OpenGL core</returns>
    public static int GetGfxRenderDeviceType() => isThere ? Library.GetGfxRenderDeviceType() : 0;

    // An exception must not reach the library that calls.

    internal static void OnRenderEvent(int eventId)
    {
        EngineLog.Write("OnRenderEvent: " + eventId);
        foreach (var handler in Delegate.EnumerateInvocationList(OnRenderEventCallback))
        {
            try
            {
                handler(eventId);
            }
            catch (Exception e)
            {
                EngineLog.Exception(e, "a film's render event");
            }
        }
    }

    private static void OnDeviceEvent(int eventType) => EngineLog.Write("OnDeviceEvent: " + eventType);

    private static class Library
    {
        [DllImport(CoreDLL)]
        public static extern void InitInvBridgeInterface(ref InvBridgeInteface bridge);

        [DllImport(CoreDLL)]
        public static extern nint GetRenderEventFunc();

        [DllImport(CoreDLL)]
        public static extern void SetVideoJavaClass(int index, int classId);

        [DllImport(CoreDLL)]
        public static extern int GetGfxRenderDeviceType();
    }
}

/// <summary>The phone's objects that the native library's Java side needs.</summary>
[HiddenFromScripts]
public static class MetalAPI
{
    /// <summary>Made without arguments, once.</summary>
    public const string CompanionClass = "game.brimhold.client.CorePlus";

    public static JavaObject? s_ActivityContext;
    public static JavaObject? s_Plugin;

    public static void CheckPluginActivity()
    {
        if (s_Plugin is not null)
            return;
        s_Plugin = new JavaObject(CompanionClass);
        FindActivity();
    }

    internal static void FindActivity()
    {
        if (s_ActivityContext is not null)
            return;
        using var player = new JavaClass(GameActivity.PlayerClass);
        s_ActivityContext = player.GetStatic<JavaObject>("currentActivity");
    }
}
