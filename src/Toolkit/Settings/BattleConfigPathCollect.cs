using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime.Collections;

namespace Brimhold.Toolkit.Settings;

/// <summary>Where the files of the battle rules go, which come in a bundle and are read from a folder.</summary>
public class BattleConfigPathCollect : DataAsset
{
    /// <summary>Changes with the files.</summary>
    public string ConfigSignature = "";

    /// <summary>Folders to make.</summary>
    public List<string> DirectoryPaths = [];

    /// <summary>The file of each asset.</summary>
    public StringStringDictionary ConfigFilePaths = [];
}

/// <inheritdoc/>
public class OpenBattleConfigPathCollect : BattleConfigPathCollect;
