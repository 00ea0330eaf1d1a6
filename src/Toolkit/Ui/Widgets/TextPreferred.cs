using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Lets the layout give a text as much room as it needs, up to a limit.</summary>
public class TextPreferred : UITextAdapter
{
    /// <summary>That of the object unless set.</summary>
    [Stored] private LayoutElement? element;

    /// <summary>0: the layout is left alone on that axis.</summary>
    [Stored] private float _maxpreferredWidth;
    [Stored] private float _maxpreferredHeight;

    /// <summary>Whether the text changes by other hands, so that it must be measured in every frame.</summary>
    [Stored] private bool preferred;

    public void _Preferred()
    {
        _PreferredWidth();
        _PreferredHeight();
    }

    public void _PreferredWidth()
    {
        if (element && mText is not null && _maxpreferredWidth > 0)
            element.PreferredWidth = Math.Min(mText.preferredWidth, _maxpreferredWidth);
    }

    public void _PreferredHeight()
    {
        if (element && mText is not null && _maxpreferredHeight > 0)
            element.PreferredHeight = Math.Min(mText.preferredHeight, _maxpreferredHeight);
    }

    protected override void OnInit()
    {
        base.OnInit();
        if (!element)
            element = GetComponent<LayoutElement>();
    }

    protected override void OnTextValid()
    {
        base.OnTextValid();
        _Preferred();
    }

    protected override void Update()
    {
        if (preferred)
            _Preferred();
    }
}
