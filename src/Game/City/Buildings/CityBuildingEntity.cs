/*
 * Ties a building object to the services that draw, cull and show it in cutscenes. Init registers
 * it with the cutscene manager and the culling job and, for a piece of road, has the GPU skinning
 * manager create an item that is drawn in its place. Destroy undoes these steps and also runs when
 * the scene object goes. Parts of the model may come later than the calls about them, so the
 * wanted state of the upgrade marker is remembered until LoadComplete.
 */
using Brimhold.Engine;
using Brimhold.Game.Cutscene;
using Brimhold.Game.Cutscene.Roles;
using Brimhold.Toolkit.Crowds;
using Brimhold.Toolkit.Resources;
using Game.GPUSkinning;
using Quarn.Modular.Ioc;

namespace Brimhold.Game.City;

/// <summary>A building of the city, from <see cref="Init"/> until it is destroyed. A piece of road is drawn together with all others.</summary>
public class CityBuildingEntity : SceneObject, ICutsceneObject
{
    private const string RoadModel = "BuildRoad";
    private const int NotRegistered = -1;
    private static readonly Vector3 roadScale = new(18, 1, 18);

    public Collider?[] Colliders = [];
    public GameObject? Upgrade;
    public GameObject? Roof;
    public Renderer?[] BuildingRenderers = [];
    public bool IsRoad;

    [Stored] private WorldText? _levelText;
    [Stored] private GameObject? _nodeUpgradeArrow;
    private bool _showUpgrade;
    private GPUSkinningManager? _gpuSkinMgr;
    private ObjectEntityItem? _roadEntityItem;
    /// <summary>
    /// Taken from the road item when it is created, because the manager removes an item by this
    /// number.
    /// </summary>
    private int _hashId;
    private Vector4 col = new(1, 1, 1, 1);
    private Animator? m_pAnimator;
    private Transform? m_pTransform;
    private int _cutsceneObjectId = NotRegistered;

    /// <summary>The arrow that says that it can be improved.</summary>
    public GameObject? NodeUpgradeArrow => _nodeUpgradeArrow;

    /// <summary>
    /// IsRoad has to be set before this call, which alone reads it. The type from Awake goes to the
    /// cutscene manager here.
    /// </summary>
    public override void Init(int id)
    {
        base.Init(id);
        if (IsRoad)
            CreateEntityItem();
        m_pTransform = Transform;
        // The object's own animator comes before one among its children; one already found is
        // kept.
        if (!m_pAnimator)
            m_pAnimator = GameObject.GetComponent<Animator>() ?? GameObject.GetComponentInChildren<Animator>();
        if (_cutsceneObjectId == NotRegistered)
            _cutsceneObjectId = CutsceneRoleManager.Instance.AddSceneObject(m_type, m_id, this);
        InstnaceCullingJob.AddInstance(GameObject);
    }

    /// <summary>Draws the piece of road.</summary>
    public void CreateEntityItem()
    {
        _gpuSkinMgr ??= IoCRepository.Instance.Get<GPUSkinningManager>();
        // An existing item is kept, so a second call adds none. Without a manager nothing is
        // drawn, but a later call looks for it again.
        if (_roadEntityItem is not null || _gpuSkinMgr is null)
            return;
        _roadEntityItem = _gpuSkinMgr.CreateObjectEntity(false);
        _hashId = _roadEntityItem.GetHashCode();
        _roadEntityItem.Activate = true;
        _roadEntityItem.ShowModel(RoadModel, null);
        _roadEntityItem.Scale = roadScale;
        UpdateRoadPosition();
    }

    /// <param name="level">0 leaves the sign as it is.</param>
    public void ShowBuildingLvl(int level)
    {
        if (level > 0 && _levelText)
            _levelText.text = level.ToString(System.Globalization.CultureInfo.InvariantCulture);
    }

    public void ShowUpgrade(bool flag)
    {
        // Remembered even while there is no marker yet, so that LoadComplete can apply it.
        _showUpgrade = flag;
        if (Upgrade)
            Upgrade.SetActive(flag);
    }

    public void ShowRoof(bool flag)
    {
        // Reaches only a roof that is there now; the flag isn't kept for a later one.
        if (Roof)
            Roof.SetActive(flag);
    }

    /// <summary>The parts have come, and with them perhaps the marker.</summary>
    public void LoadComplete() => ShowUpgrade(_showUpgrade);

    /// <param name="roadType">How the piece meets its neighbours.</param>
    public void ChangeRoadFusionStatus(float roadType) => _roadEntityItem?.SetObjectFloatParam(roadType);

    /// <param name="color">How bright it is.</param>
    public void ChangeRoadColor(float color)
    {
        // 0.5 becomes (0.5, 0.5, 0.5, 1): all three channels alike, alpha always full.
        col = new Vector4(color, color, color, 1);
        _roadEntityItem?.SetObjectVectorParam(col);
    }

    /// <summary>
    /// Copies the position once, so it has to be called again after the object has moved.
    /// </summary>
    public void UpdateRoadPosition()
    {
        if (_roadEntityItem is not null)
            _roadEntityItem.Position = Transform.Position;
    }

    public GameObject GetUniyObject() => GameObject;

    /// <summary>
    /// null until Init has run.
    /// </summary>
    public Transform? GetUniyTransform() => m_pTransform;

    public Animator? GetAnimator() => m_pAnimator;

    public Camera? GetCamera() => null;

    /// <summary>
    /// Cutscenes can't set or read parameters here: both methods answer false and leave the data
    /// untouched.
    /// </summary>
    public bool SetParameter(EParamType type, CutsceneParam paramData) => false;

    public bool GetParameter(EParamType type, ref CutsceneParam paramData) => false;

    /// <summary>Takes it out of the city; the object itself stays.</summary>
    public void Destroy()
    {
        if (_roadEntityItem is not null)
            _gpuSkinMgr?.RemoveObjectEntity(_hashId);
        (_roadEntityItem, _hashId) = (null, 0);
        // Instance is asked for only while the manager exists, which may be gone first when a
        // scene ends.
        if (_cutsceneObjectId != NotRegistered && CutsceneRoleManager.HasInstance())
            CutsceneRoleManager.Instance.RemoveObjectByIntId(_cutsceneObjectId);
        _cutsceneObjectId = NotRegistered;
        InstnaceCullingJob.RemoveInstance(GameObject);
    }

    protected override void Awake()
    {
        m_type = (byte)ObjectType.InnerCityBuilding;
        GameObject.GetComponent<UnionPrefab>()?.SetLastingFinishCB(LoadComplete);
    }

    /// <summary>
    /// Destroy may have run before; its cleared fields then keep the road item and the cutscene
    /// entry from being removed twice.
    /// </summary>
    protected override void OnDestroy() => Destroy();
}

/// <summary>A building that stands only as long as its event lasts.</summary>
public class InnerCityEventBuildingEntity : SceneObject
{
    protected override void Awake() => m_type = (byte)ObjectType.InnerCityEventBuilding;
}
