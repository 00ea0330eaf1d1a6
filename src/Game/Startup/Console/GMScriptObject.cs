using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.Startup;

/// <summary>The commands that game masters find in the developers' panel.</summary>
public class GMScriptObject : DataAsset
{
    public List<GMOptionCommand> gMOptions = [];
}

/// <inheritdoc/>
public class OpenGMScriptObject : GMScriptObject;

[Serializable]
public class GMOptionCommand
{
    public enum EType
    {
        Number = 0,
        Bool = 1,
        String = 2,
    }

    [Serializable]
    public class Property
    {
        public string displayName = "";
        public EType eType;
        public int defaultVal;
    }

    /// <summary>The scripts' code that the command runs.</summary>
    public string methodName = "";
    public string displayName = "";
    public string group = "";
    public string tip = "";
    public string category = "";

    /// <summary>In the order of the command's parameters.</summary>
    public List<Property> progertys = [];
}
