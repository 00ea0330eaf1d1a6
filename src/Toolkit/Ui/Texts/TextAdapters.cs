using Brimhold.Engine;
using Quarn.Base;

namespace Brimhold.Toolkit.Ui;

/// <summary>A text of either kind. Without a label it reads as empty and white, and writing does nothing.</summary>
public interface IUITextAdapter
{
    /// <summary>Takes the label of the object.</summary>
    void Init(GameObject go);

    string text { get; set; }

    Color color { get; set; }

    float preferredWidth { get; }

    float preferredHeight { get; }

    /// <summary>Takes this label, or none if it is of the other kind.</summary>
    void SetComponent(Component? component);
}

/// <summary>What the adapters of both kinds have in common.</summary>
public abstract class TextAdapter<T> : IUITextAdapter, IClear where T : TextGraphic
{
    private T? mText;

    public string text
    {
        get => mText ? mText.text : "";
        set
        {
            if (mText)
                mText.text = value;
        }
    }

    public Color color
    {
        get => mText ? mText.Color : Color.White;
        set
        {
            if (mText)
                mText.Color = value;
        }
    }

    public float preferredWidth => mText ? mText.PreferredWidth : 0;

    public float preferredHeight => mText ? mText.PreferredHeight : 0;

    public void Init(GameObject go) => mText = go.GetComponent<T>();

    public void SetComponent(Component? component) => mText = component as T;

    public void Clear() => mText = null;
}

public class PlainTextAdapter : TextAdapter<Text>;

public class RichTextAdapter : TextAdapter<RichText>;
