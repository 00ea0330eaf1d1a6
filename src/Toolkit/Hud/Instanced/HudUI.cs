using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>
/// What scripts handle a label by: it sets texts and pictures by the names of their components, and can follow an object. Names that
/// aren't there, or mean something else, change nothing.
/// </summary>
public class HudUI : Behaviour
{
    private Dictionary<string, HudComponentBase>? compDict;
    private GameObject? targetObj;
    private bool bFollowPos = true;
    private Vector3 offset;

    /// <summary>Finds the components, also those that still sleep. Only what is there at the first time counts.</summary>
    public void InitComp()
    {
        if (compDict is not null)
            return;
        compDict = [];
        foreach (var canvas in GetComponentsInChildren<HudSubCanvasRenderer>(true))
        {
            foreach (var component in canvas.componets)
            {
                if (component is HudComponent { m_Name.Length: > 0 } named)
                    compDict[named.m_Name] = named;
            }
        }
    }

    public void SetText(string compName, string? content)
    {
        if (Find<HudText>(compName) is { } found)
            found.text = content ?? "";
    }

    public void SetSprite(string compName, Sprite? sprite) => Find<HudImage>(compName)?.SetSprite(sprite);

    /// <summary>The label stays at the object from now on; null leaves it where it is.</summary>
    public void SetFollowTarget(GameObject? obj)
    {
        targetObj = obj;
        bFollowPos = !obj;
    }

    /// <param name="bUpdatePos">Takes the new place at once, not only with the next frame.</param>
    public void SetOffset(float x, float y, float z = 0, bool bUpdatePos = false)
    {
        offset = new Vector3(x, y, z);
        if (bUpdatePos)
            Follow();
    }

    /// <summary>Puts the label somewhere, where it then stays.</summary>
    public void SetPos(float x, float y, float z)
    {
        Transform.Position = new Vector3(x, y, z);
        bFollowPos = true;
    }

    public void SetScale(float scale) => Transform.LocalScale = new Vector3(scale, scale, scale);

    protected override void LateUpdate() => Follow();

    private void Follow()
    {
        if (bFollowPos)
            return;
        if (targetObj)
            Transform.Position = targetObj.Transform.Position + offset;
        else
            SetFollowTarget(null);
    }

    private T? Find<T>(string? compName) where T : HudComponent
    {
        InitComp();
        return compName is null ? null : compDict!.GetValueOrDefault(compName) as T;
    }
}
