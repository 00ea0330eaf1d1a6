using ORN.Foundation.Log;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>
/// Keeps the player waiting while something is under way. There is one, shown and hidden by static calls: the one that the game has
/// placed in its scene, or one made from the theme's template.
/// </summary>
public class ORNCommonLoadingDialog : ORNUIModuleBaseBehaviour
{
    private const string TAG = "ORNCommonLoadingDialog";

    private static ORNCommonLoadingDialog? instance;

    private bool needMerge;

    public ORNCommonLoadingDialog() => DestroyOnClosed = false;

    protected override ORNAnimatorControllerInfo AnimatorControllerInfo => new();

    public static void ShowDialog()
    {
        if (!instance)
        {
            instance = ORNUILoader.InstantiateUIPrefab<ORNCommonLoadingDialog>(UIFrameworkHelper.CommonLoadingPrefabPath);
            if (!instance)
            {
                UniformLogger.Error(TAG, "Can not load prefab");
                return;
            }
            instance.needMerge = true;
        }
        instance.Transform.SetAsLastSibling();
        instance.ShowUIPanel();
    }

    public static void HideDialog()
    {
        if (instance)
            instance.CloseUIPanel();
    }

    /// <summary>Above all panels, unless the game has given it a place.</summary>
    public override ORNUIPriority GetUIPriority() => needMerge ? ORNUIPriority.Critical : ORNUIPriority.Invalid;

    /// <summary>The key does nothing while one has to wait.</summary>
    public override ORNBackKeyHandler GetUIBackKeyHandler() => () => { };

    protected override void Awake()
    {
        UniformLogger.Debug(TAG, "Awake");
        UniformLogger.Debug(TAG, "Init");
        if (instance)
            return;
        GameObject.SetActive(false);
        instance = this;
    }

    protected override void OnDestroy()
    {
        if (ReferenceEquals(instance, this))
            instance = null;
    }

    protected override void OnBindObject()
    {
    }

    protected override void OnBindData()
    {
    }
}
