using System.Linq;
using Brimhold.Engine;

namespace Brimhold.Sdk.Services;

/// <summary>One of several panels that lie in one frame, of which one is seen at a time. It finds its parts by their names.</summary>
public class ModuleMockMonoBehaviour : Behaviour
{
    /// <summary>The note that this is no real platform stays in any case.</summary>
    private const string Note = "DevTip";

    public void HideParentChildrenExceptSelf() => HideChildren(Transform.Parent, GameObject);

    internal static void HideChildren(Transform? parent, GameObject? except = null)
    {
        for (var i = 0; i < parent?.ChildCount; i++)
        {
            var child = parent.GetChild(i).GameObject;
            if (child != except && child.Name != Note)
                child.SetActive(false);
        }
    }

    protected void SetVisible(bool isVisible)
    {
        Transform.Parent?.GameObject.SetActive(isVisible);
        GameObject.SetActive(isVisible);
    }

    /// <summary>One of them has the name of its panel.</summary>
    protected T? Find<T>(string name) where T : Component => GameObject.GetComponentsInChildren<T>(true).FirstOrDefault(part => part.GameObject.Name == name);

    protected void Bind(string name, System.Action click)
    {
        if (Find<Button>(name) is not { } button)
            return;
        button.Clicked.Clear();
        button.Clicked.Add(click);
    }
}
