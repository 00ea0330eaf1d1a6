/*
 * Decides by an element's exact class which kind of part its wrapper shows.
 * UIHierarchy.GetItemByKey looks up the element's GetType() here: on a hit it puts a UIWrapper on
 * the object and stores the kind in TypeEnum, on a miss it hands out the bare element.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Modular.UI;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// A UIHierarchy is listed under None, so its object gets a wrapper too, yet GetItemByKey returns
/// the hierarchy itself.
/// </summary>
public static class UIHierarchyDefine
{
    /// <summary>What a wrapper shows of each usual element. Other classes, subclasses too, have none.</summary>
    public static readonly Dictionary<Type, UIWrapperDefine.ObjTypeDefine> ToUIWrapper = new()
    {
        [typeof(GameObject)] = UIWrapperDefine.ObjTypeDefine.GameObject,
        [typeof(Text)] = UIWrapperDefine.ObjTypeDefine.Text,
        [typeof(LocalizationText)] = UIWrapperDefine.ObjTypeDefine.Text,
        [typeof(OpenLocalizationText)] = UIWrapperDefine.ObjTypeDefine.Text,
        [typeof(RichText)] = UIWrapperDefine.ObjTypeDefine.RichText,
        [typeof(Image)] = UIWrapperDefine.ObjTypeDefine.Image,
        [typeof(RawImage)] = UIWrapperDefine.ObjTypeDefine.RawImage,
        [typeof(UIDynamicImage)] = UIWrapperDefine.ObjTypeDefine.Image,
        [typeof(UIDynamicRawImage)] = UIWrapperDefine.ObjTypeDefine.RawImage,
        [typeof(OpenUIDynamicImage)] = UIWrapperDefine.ObjTypeDefine.Image,
        [typeof(OpenUIDynamicRawImage)] = UIWrapperDefine.ObjTypeDefine.RawImage,
        [typeof(UIHierarchy)] = UIWrapperDefine.ObjTypeDefine.None,
    };
}
