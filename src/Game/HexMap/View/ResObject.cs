using Brimhold.Engine;
using Brimhold.Toolkit.Settings;
using Quarn.Base;
using Quarn.Runtime;
using Quarn.Runtime.Collections;

namespace HexTiles;

/// <summary>
/// Something that stands on a cell. Its instance is taken from the pool when it is first shown, and goes back with
/// <see cref="Destroy(ResObject?)"/>, also when it arrives only then.
/// </summary>
public class ResObject : IClear, IArrival
{
    private byte landform;
    private Transform? _root;
    private Vector3 place;
    private bool _bLoadFinish;

    /// <summary>Nothing has been asked for since the last reset, so what arrives is for an earlier use.</summary>
    private bool _bDestroy = true;

    /// <summary>The id of what it shows.</summary>
    public int key => _resProto?.id ?? 0;

    /// <summary>In the world. It moves with the parent, also before the instance has arrived.</summary>
    public Vector3 pos => _root != null ? _root.TransformPoint(place) : place;

    public Vector3 localEulerAngles { get; set; }

    public Vector3 scale { get; set; } = Vector3.One;

    public int Range => _resProto?.Range ?? 0;

    protected ResProto? _resProto { get; private set; }

    /// <summary>The instance, once it has arrived.</summary>
    protected GameObject? go { get; private set; }

    protected bool _bActive { get; private set; }

    /// <summary>Whether others that are nearer to the view's centre go first.</summary>
    protected virtual bool CanWait => true;

    Vector3 IArrival.Place => pos;

    bool IArrival.IsWanted => _bActive && !_bLoadFinish;

    bool IArrival.IsListed { get; set; }

    public static ResObject Create(ResProto? proto, Transform? parent, HexGridData? gridData)
    {
        var made = Create<ResObject>(proto);
        made._root = parent;
        made.landform = gridData?.surfaceMap ?? 0;
        return made;
    }

    protected static T Create<T>(ResProto? proto) where T : ResObject, new()
    {
        var made = ClassPoolMgr.AutoCreate<T>();
        made._resProto = proto;
        return made;
    }

    public static void Destroy(ResObject? thing)
    {
        if (thing != null)
            ClassPoolMgr.Recycle(thing);
    }

    public virtual void Clear()
    {
        (_bActive, _bLoadFinish, _bDestroy) = (false, false, true);
        (_root, _resProto, landform) = (null, null, 0);
        (localEulerAngles, scale) = (Vector3.Zero, Vector3.One);
        UnLoad();
    }

    public void SetActive(bool active)
    {
        if (active == _bActive)
            return;
        _bActive = active;
        if (active)
            Load();
        if (go != null)
            go.SetActive(active);
    }

    public void SetPos(Vector3 position)
    {
        place = _root != null ? _root.InverseTransformPoint(position) : position;
        if (_bActive && go != null)
            go.Transform.Position = position;
    }

    private void Load()
    {
        if (_bLoadFinish || _resProto == null)
            return;
        if (CanWait)
            Arrivals.Instance.Add(this);
        else
            Ask();
    }

    void IArrival.Ask() => Ask();

    private void Ask()
    {
        (_bLoadFinish, _bDestroy) = (true, false);
        var asset = _resProto!.assetInfo;
        ResLoadManager.Instance.LoadAssetFromPool(asset, true, made => LoadFinish(made, asset));
    }

    /// <param name="asset">What was asked for. Meanwhile this object may serve another cell, and wait for something else.</param>
    private void LoadFinish(GameObject? made, string asset)
    {
        if (made == null)
        {
            Log.Warn("ResObj LoadFinish " + asset + " Error!!!!");
            return;
        }
        if (_bDestroy)
            Log.Debug("LoadFinish结束时ResObject已回收-" + made.Name);
        else if (_resProto!.assetInfo != asset)
            Log.Debug("LoadFinish 已回收再利用 加载{0}返回{1}", _resProto.assetInfo, made.Name);
        else if (go != null)
            Log.Debug("LoadFinish 已回收再利用 已有{0}返回{1}", go.Name, made.Name);
        else
        {
            go = made;
            ApplyData();
            GraphicQualitySetting.SetItemShadow(made, false);
            return;
        }
        ResLoadManager.Instance.Recycle(made);
    }

    /// <summary>Puts the instance in its place and gives it the look of the land there.</summary>
    protected virtual void ApplyData()
    {
        Place(_root, pos);
        go!.GetComponent<LandFormUnionPrefab>()?.ChangeLandFormType(landform);
        go.GetComponent<LandFormMat>()?.ChangeUnionKey(landform);
    }

    protected void Place(Transform? root, Vector3 position)
    {
        var transform = go!.Transform;
        transform.SetParent(root, false);
        transform.Position = position;
        transform.LocalScale = scale;
        transform.LocalEulerAngles = localEulerAngles;
        go.SetActive(_bActive);
    }

    private void UnLoad()
    {
        if (go != null)
        {
            go.GetComponent<LandFormUnionPrefab>()?.Clear();
            go.GetComponent<LandFormMat>()?.Clear();
            ResLoadManager.Instance.Recycle(go);
        }
        go = null;
    }
}
