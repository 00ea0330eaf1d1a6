using System.Collections.Generic;
using System.Linq;
using Quarn.Runtime;

namespace Brimhold.Game.Cutscene.Roles;

public enum CutsceneObjectType : byte
{
    None = 0,
    /// <summary>Somebody, by his number.</summary>
    Role = 1,
    /// <summary>Something, by its type and number.</summary>
    SceneObject = 2,
}

/// <summary>As what an object is known.</summary>
/// <param name="dateId">Of the role or the scene object.</param>
/// <param name="dataType">Only scene objects have one.</param>
public readonly record struct CutsceneData(CutsceneObjectType type, int dateId, byte dataType);

/// <summary>
/// Knows everybody and everything of the world that a cutscene may take over, each by a number of its own. It owns none of them:
/// who adds an object removes it.
/// </summary>
public class CutsceneRoleManager : TSingleton<CutsceneRoleManager>
{
    private readonly Dictionary<int, ICutsceneObject> _objectDict = [];
    private readonly Dictionary<int, CutsceneData> _intToCutsceneData = [];
    private int _nextUniqueIntId = 1;

    /// <returns>The object's number here.</returns>
    public int AddRole(int roleId, ICutsceneObject obj) => Add(new CutsceneData(CutsceneObjectType.Role, roleId, 0), obj);

    /// <inheritdoc cref="AddRole"/>
    public int AddSceneObject(byte type, int id, ICutsceneObject obj) => Add(new CutsceneData(CutsceneObjectType.SceneObject, id, type), obj);

    public ICutsceneObject? GetObject(int objId) => _objectDict.GetValueOrDefault(objId);

    /// <returns>-1 for an unknown one.</returns>
    public int GetRoleIntId(int roleId) => Find(new CutsceneData(CutsceneObjectType.Role, roleId, 0));

    /// <inheritdoc cref="GetRoleIntId"/>
    public int GetSceneObjectIntId(byte type, int id) => Find(new CutsceneData(CutsceneObjectType.SceneObject, id, type));

    public void RemoveRole(int roleId) => RemoveObjectByIntId(GetRoleIntId(roleId));

    public void RemoveSceneObject(byte type, int id) => RemoveObjectByIntId(GetSceneObjectIntId(type, id));

    public void RemoveObjectByIntId(int intId)
    {
        _objectDict.Remove(intId);
        _intToCutsceneData.Remove(intId);
    }

    public void RemoveAllByType(CutsceneObjectType type)
    {
        foreach (var (id, data) in _intToCutsceneData)
        {
            if (data.type == type)
                RemoveObjectByIntId(id);
        }
    }

    /// <summary>Numbers begin at 1 again.</summary>
    public void RemoveAll()
    {
        _objectDict.Clear();
        _intToCutsceneData.Clear();
        _nextUniqueIntId = 1;
    }

    public int GetRoleCount() => CountOf(CutsceneObjectType.Role);

    public int GetSceneObjectCount() => CountOf(CutsceneObjectType.SceneObject);

    public int GetTotalCount() => _objectDict.Count;

    protected override void OnInit() => RemoveAll();

    protected override void OnDispose() => RemoveAll();

    private int Add(CutsceneData data, ICutsceneObject obj)
    {
        var id = _nextUniqueIntId++;
        _objectDict.Add(id, obj);
        _intToCutsceneData.Add(id, data);
        return id;
    }

    private int Find(CutsceneData wanted)
    {
        foreach (var (id, data) in _intToCutsceneData)
        {
            if (data == wanted)
                return id;
        }
        return -1;
    }

    private int CountOf(CutsceneObjectType type) => _intToCutsceneData.Values.Count(data => data.type == type);
}
