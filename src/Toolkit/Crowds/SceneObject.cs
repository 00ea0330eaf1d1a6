using Brimhold.Engine;

namespace Brimhold.Toolkit.Crowds;

/// <summary>Gives an object of the scene, with all below it, the number by which the scripts know it.</summary>
public class SceneObject : Behaviour
{
    /// <summary>0 can't be picked.</summary>
    public int m_id;

    /// <summary>An <see cref="ObjectType"/>.</summary>
    public byte m_type;

    public virtual void Init(int id) => m_id = id;

    public virtual void InitEx(int id, byte objType)
    {
        Init(id);
        m_type = objType;
    }

    public int GetObjId() => m_id;

    public byte GetObjType() => m_type;
}

/// <inheritdoc/>
public class OpenSceneObject : SceneObject;

/// <summary>Marks models whose description the authors' tools write by themselves.</summary>
public class AutoGenModelInfoWhenAdd : Behaviour;

/// <inheritdoc/>
public class OpenAutoGenModelInfoWhenAdd : AutoGenModelInfoWhenAdd;
