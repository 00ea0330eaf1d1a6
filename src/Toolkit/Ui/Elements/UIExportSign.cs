using Brimhold.Engine;
using Quarn.Runtime.Collections;

namespace Brimhold.Toolkit.Ui;

/// <summary>Tells the tool that makes screens what to enter into their <see cref="Quarn.Modular.UI.UIHierarchy"/>. The client carries it along.</summary>
public class UIExportSign : Behaviour
{
    public StringObjectDictionary exportComponents = [];
    public bool IsOnlyGameobject;
    public bool IsExportGameobject;
}

/// <summary>Tells the same tool to leave a picture out.</summary>
public class UISignIgnoreImageExport : Behaviour;
