using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Crowds;

public enum UnionPrefabType
{
    Model = 1,

    /// <summary>Drawn together with all others of its name, without an object of its own.</summary>
    GPUSkin = 2,
    Skeletal2D = 3,

    /// <summary>Comes in a variant for the quality level, and keeps its own layers.</summary>
    Effect = 4,
}

/// <summary>One part of a composite.</summary>
[Serializable]
public class UnionPrefabItem
{
    public UnionPrefabType type = UnionPrefabType.Model;
    [NamesAsset] public string assetName = "";

    /// <summary>For the authors' tools.</summary>
    public string assetGuid = "";

    /// <summary>Stands still until all parts are there.</summary>
    public Animator? animator;

    /// <summary>What the part hangs on.</summary>
    public GameObject? parent;

    /// <summary>By which others find the part.</summary>
    public string nodePath = "";

    public bool bShow = true;

    /// <summary>Whether a part that is a composite itself puts itself together, too.</summary>
    public bool bEnableSub = true;

    /// <summary>The looks that it belongs to; none means all.</summary>
    public List<int> limitKeys = [];

    /// <summary>Whether the part is there.</summary>
    [NotStored] public bool IsLoad;

    public bool CheckIsInLimit(int key) => limitKeys.Count == 0 || limitKeys.Contains(key);
}
