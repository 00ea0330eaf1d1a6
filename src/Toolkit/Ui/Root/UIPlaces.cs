using System;
using System.Globalization;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Quarn.Modular.UI;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Ui;

/// <summary>From the screen and the world to places in the interface. Screen points are pixels from the lower left.</summary>
public static class UIPlaces
{
    /// <summary>What notches and rounded corners cover, in pixels: left, right, bottom, top.</summary>
    public static Vector4 SafeAreaInsets
    {
        get
        {
            if (AskPlatform() is not ("" or "0, 0, 0, 0") and var told)
                return told.Split(',') is [var left, var right, var bottom, var top] ? new Vector4(Pixels(left), Pixels(right), Pixels(bottom), Pixels(top)) : default;
            var safe = Screen.SafeArea;
            Log.Info("The system's safe area: {0}", safe);
            return new Vector4(safe.x, Screen.Width - safe.x - safe.width, safe.y, Screen.Height - safe.y - safe.height);
        }
    }

    private static int Pixels(string text) => int.TryParse(text, CultureInfo.InvariantCulture, out var pixels) ? pixels : 0;

    /// <summary>Some phones tell it only to their own code.</summary>
    private static string AskPlatform()
    {
        try
        {
            using var area = new JavaClass(JavaSafeArea.Name);
            return area.CallStatic<string?>("getSafeAreaInsets") ?? "";
        }
        catch (Exception e)
        {
            EngineLog.Write("GetSafeAreaInsets Error:" + e);
            return "";
        }
    }

    internal static RectTransform? Root => UIRoot.Instance.Transform as RectTransform;

    private static Camera? UICamera => CameraMgr.Instance.GetCameraByType(E_Camera_Def.UICamera);

    /// <param name="worldPoint">As the interface's camera sees it.</param>
    public static bool Contains(RectTransform rect, Vector3 worldPoint) =>
        RectTools.Contains(rect, RectTools.WorldToScreen(UICamera, worldPoint), UICamera);

    /// <param name="rect">null is the whole interface.</param>
    /// <returns>Zero when the interface's camera doesn't see that point on the rectangle's plane.</returns>
    public static Vector2 FromScreen(RectTransform? rect, Vector2 screenPoint)
    {
        rect = rect ? rect : Root;
        return rect && RectTools.ScreenToLocal(rect, screenPoint, UICamera, out var local) ? local : default;
    }

    /// <param name="seenBy">The camera that sees the point of the world.</param>
    /// <inheritdoc cref="FromScreen"/>
    public static Vector2 FromWorld(RectTransform? rect, Vector3 worldPoint, E_Camera_Def seenBy) =>
        FromScreen(rect, RectTools.WorldToScreen(CameraMgr.Instance.GetCameraByType(seenBy), worldPoint));
}
