/*
 * Keeps one dialog background and hands each error dialog to it. The background comes from
 * SetErrorDialog, which builds it around a given template, or from the getter, which loads the
 * common prefab when there is none. Both ShowErrorDialog overloads end in its ShowDialog, and
 * Forget lets go of it, so that the next use loads another.
 */
using System;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using ORN.Base.Foundation.UIHelper;
using ORN.Foundation.Log;

namespace ORN.Framework;

/// <summary>Shows error dialogs on one background, which is made from its template when it is first needed.</summary>
public class ORNErrorDialogUtils : IErrorDialogUtils
{
    private const string TAG = "ORNErrorDialogUtils";

    private static ORNErrorDialogUtils? sInstance;

    private SimpleErrorDialogBackground? errorDialogController;

    public SimpleErrorDialogBackground? ErrorDialogController
    {
        get
        {
            // The background's own conversion to bool decides here, not a plain null check.
            if (errorDialogController)
                return errorDialogController;
            UniformLogger.Debug(TAG, "Load from prefab");
            return errorDialogController = ORNUILoader.InstantiateUIPrefab<SimpleErrorDialogBackground>(ORNUIFramework.Instance.CommonErrorPrefabPath);
        }
        set => errorDialogController = value;
    }

    public static ORNErrorDialogUtils SharedInstance() => sInstance ??= new ORNErrorDialogUtils();

    /// <summary>Takes a dialog of the game's own as the template. Its parent becomes the background.</summary>
    public void SetErrorDialog(GameObject template)
    {
        UniformLogger.Debug(TAG, "SetErrorDialog template");
        try
        {
            var parent = template.Transform.Parent!.GameObject;
            // Hidden first, so that the template can't be seen while its parent is made into the
            // background.
            parent.SetActive(false);
            var background = GameObjectComponentHelper.AddComponent<SimpleErrorDialogBackground>(parent)!;
            background.ChildTemplate = template;
            // Assigned last: if a step above throws, for instance because the template has no
            // parent, the earlier background stays in use and the caller hears nothing.
            errorDialogController = background;
        }
        catch (Exception e)
        {
            UniformLogger.Debug(TAG, $"Exception : {e}");
        }
    }

    internal void Forget(SimpleErrorDialogBackground background)
    {
        // A background that has been replaced meanwhile must not clear its successor.
        if (ReferenceEquals(errorDialogController, background))
            errorDialogController = null;
    }

    public void ShowErrorDialog(string? title, string? message, string? errorCode, bool hideCloseButton)
    {
        var provider = new ORNSimpleErrorDialogProvider { Title = title, HideCloseButton = hideCloseButton };
        provider.SetMessage(message, errorCode);
        ShowErrorDialog(provider);
    }

    public void ShowErrorDialog(ORNSimpleErrorDialogProvider provider) => ErrorDialogController?.ShowDialog(provider);

    public void RemoveAllErrorDialog()
    {
        UniformLogger.Debug(TAG, "RemoveAllErrorDialog");
        ErrorDialogController?.CloseUIPanel();
    }
}
