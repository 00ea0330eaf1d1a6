using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Modular.UI;

namespace Brimhold.Toolkit.Ui;

/// <summary>Something that can stand on one side of the screen or the other.</summary>
public interface IUIMirror
{
    void Mirror(bool mirror);
}

/// <summary>A node that changes sides when asked. The first time it also takes its place on the usual side.</summary>
public class UIMirror : UINode, IUIMirror
{
    protected RectTransform cacheTran = null!;

    private bool isFirst = true;
    private bool mMirror;

    public virtual void Mirror(bool mirror)
    {
        Init();
        if (!isFirst && mirror == mMirror)
            return;
        OnMirror(mirror);
        mMirror = mirror;
        isFirst = false;
    }

    protected virtual void OnMirror(bool mirror)
    {
    }

    protected override void OnInit()
    {
        base.OnInit();
        cacheTran = (RectTransform)Transform;
    }
}

/// <summary>Lets several nodes change sides together.</summary>
public class UIMirrorGroup : UINode, IUIMirror
{
    public List<UIMirror> groups = [];

    public void Mirror(bool mirror)
    {
        foreach (var member in groups)
        {
            if (member)
                member.Mirror(mirror);
        }
    }
}
