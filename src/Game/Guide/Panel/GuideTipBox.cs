using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>Gives the words of a tip the room that its title and its avatar leave.</summary>
public class GuideTipBox : Behaviour
{
    public RawImage? avatar;
    public RichText? title;
    public RichText? text;

    /// <summary>How far the words are from the left edge, with an avatar and without one.</summary>
    public float besideAvatar = 238;
    public float alone = 48;

    /// <summary>How far the title is from the upper edge, and the text with a title and without one.</summary>
    public float titleTop = 26;
    public float belowTitle = 78;
    public float top = 62;

    protected override void LateUpdate()
    {
        if (!text)
            return;
        var left = avatar && avatar.enabled ? besideAvatar : alone;
        var hasTitle = title && title.GameObject.ActiveSelf;
        Place(text.RectTransform, left, hasTitle ? belowTitle : top);
        if (hasTitle)
            Place(title!.RectTransform, left, titleTop);
    }

    private void Place(RectTransform words, float left, float down)
    {
        if (words.AnchoredPosition == new Vector2(left, -down))
            return;
        words.AnchoredPosition = new Vector2(left, -down);
        words.SizeDelta = new Vector2(-left - alone, words.SizeDelta.y);
    }
}
