using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>The interface's colours. Names are letters and the digits 1 to 9.</summary>
public class UIColorTable : DataAsset
{
    public List<Entry> entries = [];

    public struct Entry
    {
        public string name;
        public Color color;
        public string comment;
    }
}

/// <summary>The interface's gradients, by names of the same kind.</summary>
public class UIGradientTable : DataAsset
{
    public List<Entry> entries = [];

    public struct Entry
    {
        public string name;
        public Gradient gradient;
        public string comment;
    }
}

/// <summary>The entries of the colour table. Each value is the <see cref="NameHash"/> of the name behind "Def_".</summary>
public static class UIColorGenDef
{
    public enum UIColorConfigDef
    {
        Def_DARKGRAY = -77784422,
        Def_LIGHTGRAY = -513853732,
        Def_LIGHTORANGE = 2049074549,
        Def_LIGHTGREEN = -931437178,
        Def_DARKGREEN = 352405852,
        Def_LIGHTRED = 860594790,
        Def_BLUE = 750204685,
        Def_DARKORANGE = -696564501,
    }
}

/// <summary>The same for the gradient table.</summary>
public static class UIGradientGenDef
{
    public enum UIGradientConfigDef
    {
        Def_GRADIENT1 = -116159684,
    }
}
