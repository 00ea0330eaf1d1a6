using System;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Native;

/// <summary>Lets the back key close a sheet that stands in for one of a phone's system, and not what lies below it.</summary>
internal sealed class SheetBackKey(Behaviour sheet, Action close) : ORNUIStackManagementHandler
{
    public Transform? GetUITransform() => sheet ? sheet.Transform : null;

    public void CloseUI() => close();

    public ORNUIPriority GetUIPriority() => ORNUIPriority.Invalid;

    public ORNBackKeyHandler GetUIBackKeyHandler() => () => close();
}
