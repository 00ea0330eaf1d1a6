using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Base.Foundation.Helper;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>The game's view of a panel that it has placed in its scene.</summary>
public interface ORNBehaviourLifeCycleInterface
{
    void OnPrepared();
    void OnShow();
    void OnDismiss();
}

/// <summary>The base of panels that the game places in its scene. Each time one is switched on it is fitted to the language.</summary>
public abstract class ORNBaseMonoBehaviour : ORNBaseBehaviour
{
    private readonly NavigationBar navigationBar = new();

    public abstract bool CanClose();
    public abstract bool HasChildDialog();
    public abstract void Close();
    public abstract void SetLifeCycle(ORNBehaviourLifeCycleInterface? lifeCycle);

    /// <summary>Marks the template's style for its designers.</summary>
    public void ShowThemeTextDebug()
    {
        if (!ORNFoundation.IsPrefabFlagEnabled || GameObject.FindBelow("StyleType") is not { } style)
            return;
        style.SetActive(true);
        ThemeMark.Show(style);
    }

    protected override void OnEnable()
    {
        SetThaiFont(GameObject);
        navigationBar.Arrange(GameObject, GetCurrentLanguage());
        ORNUIFramework.Instance.ConvertTexts(GameObject);
    }

    protected override void Update() => PanelClock.Advance(this);

    /// <summary>Only one system lacks a font of its own for Thai.</summary>
    protected static void SetThaiFont(GameObject root)
    {
        if (GetCurrentLanguage() != "th" || !IOSSystemVersionHelper.IsAbove13() || BuiltIn.Load<Font>(ORNCustomizedText.ThaiFont) is not { } font)
            return;
        foreach (var text in GetAllText(root.Transform))
            text.Font = font;
    }
}

/// <summary>The two ends of a panel's upper bar change their places where one reads from right to left, and the arrow back turns round.</summary>
internal sealed class NavigationBar
{
    private bool isTurned;

    public void Arrange(GameObject panel, string? language)
    {
        GameObject? left = panel.FindBelow("ORN.UI.Common.NavBar.Left"), right = panel.FindBelow("ORN.UI.Common.NavBar.Right");
        var toLeft = language == "ar";
        if (left)
        {
            if (isTurned != toLeft)
                left.Transform.Rotate(new Vector3(0, 0, 180));
            isTurned = toLeft;
        }
        if (toLeft)
        {
            left?.Transform.SetAsLastSibling();
            right?.Transform.SetAsFirstSibling();
        }
        else
        {
            right?.Transform.SetAsLastSibling();
            left?.Transform.SetAsFirstSibling();
        }
    }
}

internal static class ThemeMark
{
    public static void Show(GameObject style)
    {
        if (style.GetComponent<Text>() is { } text)
            text.Color = Color.Red;
    }
}
