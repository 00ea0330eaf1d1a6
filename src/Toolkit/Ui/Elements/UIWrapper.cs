using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

public static class UIWrapperDefine
{
    /// <summary>What a wrapped element shows.</summary>
    public enum ObjTypeDefine
    {
        None = -1,
        GameObject = 0,
        Text = 1,
        RichText = 2,
        Image = 3,
        RawImage = 4,
    }
}

/// <summary>
/// The scripts' handle of an element: one set of properties for whatever text or picture the object has. An element is shown while
/// three parties agree to it: the unlocking of features, the guide and everybody else.
/// </summary>
public partial class UIWrapper : Behaviour
{
    private UIWrapperDefine.ObjTypeDefine _typeEnum = UIWrapperDefine.ObjTypeDefine.GameObject;
    private LocalizationText? _text;
    private RichText? _richText;
    private UIDynamicImage? _image;
    private UIDynamicRawImage? _rawImage;
    private RectTransform? _rectTransform;
    private bool _systemUnlockFlag = true;
    private bool _guideUnlockFlag = true;
    private bool _comUnlockFlag = true;

    /// <summary>Which part <see cref="color"/> and <see cref="raycastTarget"/> belong to.</summary>
    public UIWrapperDefine.ObjTypeDefine TypeEnum { get => _typeEnum; set => _typeEnum = value; }

    // A part that is missing is looked for at every read: it may be added later.

    public LocalizationText? Text { get => Find(ref _text); set => _text = value; }

    public RichText? RichText { get => Find(ref _richText); set => _richText = value; }

    public UIDynamicImage? Image { get => Find(ref _image); set => _image = value; }

    public UIDynamicRawImage? RawImage { get => Find(ref _rawImage); set => _rawImage = value; }

    public RectTransform? RectTransform => Find(ref _rectTransform);

    public RectTransform? rectTransform => RectTransform;

    // Writing one of the flags takes effect with the next call that shows or hides.

    public bool SystemUnlockFlag { get => _systemUnlockFlag; set => _systemUnlockFlag = value; }

    public bool GuideUnlockFlag { get => _guideUnlockFlag; set => _guideUnlockFlag = value; }

    public bool ComUnlockFlag { get => _comUnlockFlag; set => _comUnlockFlag = value; }

    public bool activeInHierarchy => GameObject.ActiveInHierarchy;

    public bool activeSelf => GameObject.ActiveSelf;

    private bool MayShow => _systemUnlockFlag && _guideUnlockFlag && _comUnlockFlag;

    public void SetActive(bool active)
    {
        _comUnlockFlag = active;
        Apply();
    }

    public void CustomSetActive(bool active) => SetActive(active);

    public void SetActiveBySystemUnlock(bool active)
    {
        _systemUnlockFlag = active;
        Apply();
    }

    public void SetActiveByGuideUnlock(bool active)
    {
        _guideUnlockFlag = active;
        Apply();
    }

    /// <summary>Hides by a scale of zero, so that the element goes on running.</summary>
    public void CustomSetVisible(bool active)
    {
        _comUnlockFlag = active;
        GameObject.CustomSetVisible(MayShow);
    }

    /// <summary>Brings sizes and places up to date before the frame's end.</summary>
    public void ForceRebuildLayoutImmediate() => Transform.ForceRebuildLayoutImmediate();

    public void ResetRectTransform() => GameObject.ResetRectTransform();

    protected override void OnDestroy() => GameObject.RemoveVisibleBackup();

    private void Apply()
    {
        // One party may have hidden it by scale, and another one agree last.
        if (MayShow)
            GameObject.CustomSetVisible(true);
        else
            GameObject.CustomSetActive(false);
    }

    private T? Find<T>(ref T? part) where T : Component => part ? part : part = GetComponent<T>();
}
