using Brimhold.Engine;
using Brimhold.Toolkit.Crowds;

namespace Brimhold.Toolkit.Ui;

/// <summary>What lies in the scene under a point of the screen.</summary>
public struct InputClickData
{
    /// <summary>0 when there is no object.</summary>
    public int objId;
    public Vector3 pos;

    /// <summary>An <see cref="ObjectType"/>; <see cref="ObjectType.Map"/> for the ground.</summary>
    public byte objType;

    public void Reset() => this = default;
}
