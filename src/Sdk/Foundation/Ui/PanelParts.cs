using System;
using System.Linq;
using Brimhold.Engine;
using ORN.Base.Foundation.UIHelper;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>What the panels for accounts, agreements and compliance do with their parts.</summary>
internal static class PanelParts
{
    /// <summary>What the scene's theme marker says; null without one.</summary>
    public static string? StyleType => GameObject.Find("StyleType")?.GetComponent<Text>()?.text;

    public static void Activate(ORNBaseMonoBehaviour panel)
    {
        panel.GameObject.SetActive(true);
        panel.Transform.Parent?.GameObject.SetActive(true);
        panel.ShowThemeTextDebug();
    }

    public static void Write(Text? label, string? text)
    {
        if (label)
            GameObjectComponentHelper.AddComponent<ORNCustomizedText>(label.GameObject)!.SetTextCustom(text);
    }

    public static void WriteKey(Text? label, string key) => Write(label, ORNUIFramework.Instance.GetI18NString(key));

    /// <summary>Those that are there now: some may be destroyed, or more made, while one goes through them.</summary>
    public static GameObject[] ChildrenOf(Transform parent) => [.. Enumerable.Range(0, parent.ChildCount).Select(i => parent.GetChild(i).GameObject)];

    public static void OnClick(Button? button, Action clicked)
    {
        button?.Clicked.Clear();
        button?.Clicked.Add(clicked);
    }

    /// <summary>Where texts have changed, their objects take the new widths at once.</summary>
    public static void FitWidths(GameObject panel)
    {
        foreach (var fitter in panel.GetComponentsInChildren<SizeFitter>(false))
            fitter.LayoutHorizontal();
    }

    /// <summary>
    /// Lets a clip call the panel at its start, in its middle and at its end, unless it does so already. Other panels may share the clip, and its
    /// calls to them stay.
    /// </summary>
    /// <param name="way">Enter or Exit.</param>
    public static void CallFrom(Animator? animator, string clipName, string way)
    {
        foreach (var clip in animator?.Controller?.Clips ?? [])
        {
            if (clip.Name != clipName || clip.Events.Any(call => call.method == way + "AnimatorEndEvent"))
                continue;
            clip.AddEvent(new ClipEvent(0, way + "AnimatorStartEvent"));
            clip.AddEvent(new ClipEvent(clip.Length / 2, way + "AnimatorRunningEvent"));
            clip.AddEvent(new ClipEvent(clip.Length, way + "AnimatorEndEvent"));
        }
    }
}
