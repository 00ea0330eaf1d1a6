using Brimhold.Engine;
using Quarn.Base;
using Quarn.Modular.UI;
using Quarn.Runtime.Collections;

namespace Brimhold.Toolkit.Ui;

/// <summary>A node that writes into the label of its object, of whichever kind that is.</summary>
public class UITextAdapter : UINode
{
    public enum TextType
    {
        PlainText,
        RichText,
    }

    public TextType mTextType = TextType.RichText;

    /// <summary>Written to in place of the label on the object itself.</summary>
    public RichText? mTargetText;

    /// <summary>There only while the node is initialised.</summary>
    protected IUITextAdapter? mText;

    public string text
    {
        get => mText?.text ?? "";
        set
        {
            Init();
            mText?.text = value ?? "";
            OnTextValid();
        }
    }

    public Color color
    {
        get => mText?.color ?? Color.White;
        set
        {
            Init();
            mText?.color = value;
            OnTextValid();
        }
    }

    protected override void OnInit()
    {
        base.OnInit();
        mText = mTextType switch
        {
            TextType.PlainText => ClassPoolMgr.AutoCreate<PlainTextAdapter>(),
            TextType.RichText => ClassPoolMgr.AutoCreate<RichTextAdapter>(),
            _ => mText,
        };
        mText?.Init(GameObject);
        if (mTargetText)
            mText?.SetComponent(mTargetText);
    }

    protected override void OnDeinit()
    {
        base.OnDeinit();
        if (mText is IClear pooled)
            ClassPoolMgr.Recycle(pooled);
        mText = null;
    }

    /// <summary>Runs after text or colour have been written.</summary>
    protected virtual void OnTextValid()
    {
    }
}
