using Brimhold.Engine;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>The layer that a panel is drawn in. Panels that are none of the SDK's, or parts of others, have none.</summary>
public enum ORNUIPriority
{
    Invalid = 0,
    Normal = 1,
    Priority = 2,
    Critical = 3,
}

/// <summary>What the back key does to a panel.</summary>
public delegate void ORNBackKeyHandler();

/// <summary>An entry of the stack of open panels.</summary>
public interface ORNUIStackManagementHandler
{
    Transform? GetUITransform();

    /// <summary>Never throws.</summary>
    void CloseUI();

    ORNUIPriority GetUIPriority();

    /// <returns>null lets the key pass to the panel below</returns>
    ORNBackKeyHandler? GetUIBackKeyHandler();
}

/// <summary>Puts each shown panel into the layer of its priority and gives the back key to the topmost one that wants it.</summary>
public sealed class UIStackManager
{
    private const string TAG = "UIStackManager";

    private readonly UIModuleStack stack = new();
    private GameObject? root, normal, priority, critical;

    private UIStackManager()
    {
    }

    public static UIStackManager Instance { get; } = new();

    /// <summary>Set once the SDK's panels are prepared; until then the key is the game's.</summary>
    public bool CanHandleBackKey { get; set; }

    public bool IsEmpty => stack.IsEmpty;

    public void Init(GameObject? root)
    {
        if (root == null)
        {
            FoundationLog.Error(TAG, "Root is null, can not init.");
            return;
        }
        if (this.root == root)
            return;
        this.root = root;
        critical = Layer(UILayers.Critical);
        priority = Layer(UILayers.Priority);
        normal = Layer(UILayers.Normal);
        GameObject? Layer(string name) => root.Transform.Find(name)?.GameObject;
    }

    public GameObject? GetObjectRoot() => root;

    public void OnUIShown(ORNUIStackManagementHandler? handler)
    {
        if (handler == null)
            return;
        var layer = handler.GetUIPriority() switch
        {
            ORNUIPriority.Normal => normal,
            ORNUIPriority.Priority => priority,
            ORNUIPriority.Critical => critical,
            _ => null,
        };
        if (layer && handler.GetUITransform() is { IsDestroyed: false } transform)
            transform.SetParent(layer.Transform);
        stack.Add(handler);
    }

    public void OnUIClosed(ORNUIStackManagementHandler? handler)
    {
        if (handler != null)
            stack.Remove(handler);
    }

    /// <returns>whether a panel took the key</returns>
    public bool OnBackKeyPressed()
    {
        if (!CanHandleBackKey || !stack.HandleBackKey())
            return false;
        // The game doesn't go back as well.
        Input.UseKey(KeyCode.Escape);
        return true;
    }

    public void CloseAll() => stack.CloseAll();
}
