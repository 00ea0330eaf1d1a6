using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Quarn.Runtime.Collections;

namespace Quarn.Modular.UI;

/// <summary>The named elements of a screen, so that scripts and client find them without knowing the tree. It is filled when the screen is made.</summary>
public class UIHierarchy : Behaviour
{
    [Stored] private bool isNest = true;
    [Stored] private bool isExportRoot;
    [Stored] private bool isNeedGo;
    [Stored] private bool isNeedRect;
    [Stored] private StringObjectDictionary comChilds = [];

    /// <summary>It belongs to a part of another screen.</summary>
    public bool IsNest => isNest;

    public bool IsExportRoot => isExportRoot;

    public bool IsNeedGo => isNeedGo;

    public bool IsNeedRect => isNeedRect;

    public StringObjectDictionary ItemInfos => comChilds;

    /// <summary>null for an unknown key. A key keeps its first element; writing null does nothing.</summary>
    public object? this[string key]
    {
        get => Get(key);
        set
        {
            if (value is not EngineObject { IsDestroyed: false } element)
                return;
            if (!comChilds.TryAdd(key, element))
                EngineLog.Error($"has same key:[{key}]  [{element.Name}]");
        }
    }

    /// <returns>null for an unknown key, and for an element that is gone.</returns>
    public object? Get(string key) => key is not null && comChilds.TryGetValue(key, out var element) && element ? element : null;

    /// <returns>null when the element is of another class, too.</returns>
    public T? GetSerializeComponent<T>(string name) where T : class => Get(name) as T;

    /// <returns>null when there are none.</returns>
    public string[]? GetItemKeys() => comChilds.Count > 0 ? comChilds.Keys.ToArray() : null;

    /// <summary>What scripts work with: the <see cref="UIWrapper"/> of the element if it is a usual one, else the element itself.</summary>
    public object? GetItemByKey(string key)
    {
        var element = Get(key);
        if (element is null || !UIHierarchyDefine.ToUIWrapper.TryGetValue(element.GetType(), out var kind))
            return element;
        var owner = element as GameObject ?? ((Component)element).GameObject;
        var wrapper = owner.GetComponent<UIWrapper>() ?? owner.AddComponent<UIWrapper>();
        wrapper.TypeEnum = kind;
        if (element is UIHierarchy)
            return element;
        // While others hide it, its state says nothing of what the screen itself wants.
        var isHidden = !(wrapper.SystemUnlockFlag && wrapper.GuideUnlockFlag) && !owner.IsCustomActiveSelf();
        if (!isHidden)
        {
            wrapper.SystemUnlockFlag = wrapper.GuideUnlockFlag = true;
            wrapper.ComUnlockFlag = owner.ActiveSelf;
        }
        switch (kind)
        {
            case UIWrapperDefine.ObjTypeDefine.Text:
                wrapper.Text = element as LocalizationText;
                break;
            case UIWrapperDefine.ObjTypeDefine.RichText:
                wrapper.RichText = element as RichText;
                break;
            case UIWrapperDefine.ObjTypeDefine.Image:
                wrapper.Image = element as UIDynamicImage;
                break;
            case UIWrapperDefine.ObjTypeDefine.RawImage:
                wrapper.RawImage = element as UIDynamicRawImage;
                break;
        }
        return wrapper;
    }
}
