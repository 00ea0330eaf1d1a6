using Brimhold.Engine;
using Quarn.Modular.UI;

namespace Brimhold.Toolkit.Effects;

/// <summary>Gives a picture of three layers depth: they move against each other when the device is tilted or the picture is dragged.</summary>
public class MainCityUIEffect : Behaviour, IBeginDrag, IDrag, IEndDrag
{
    private const float MaxValue_h = 100, speed_h = 40, DriftSeconds = 1, DriftWidth = 50;

    /// <summary>Those in front, in the middle and at the back; less will do.</summary>
    public Transform[] m_ImagesCt = [];

    public float centerSpeedFractor = 0.6f;
    public float lastSpeedFractor = 0.25f;

    /// <summary>How much a drag counts. Found out at the start from the size of the window.</summary>
    public float scaleUI = 0.5f;

    private GyroManager? m_Manager;
    private GyroBase? m_GyroBase_h;
    private Transform? m_frontTf, m_centerTf, m_bgTf, m_proxy;
    private Vector2 m_MousePosi;

    /// <summary>What follows the tilts and drags.</summary>
    public GyroBase? Horizontal => m_GyroBase_h;

    /// <summary>Lets something follow the middle layer at half its way.</summary>
    public void SetProxyTranform(Transform? proxy) => m_proxy = proxy;

    public void OnBeginDrag(PointerEvent e) => m_MousePosi = e.Position;

    public void OnDrag(PointerEvent e)
    {
        var offset = (int)(scaleUI * centerSpeedFractor * (e.Position.x - m_MousePosi.x));
        m_GyroBase_h?.OnDragCall(offset);
        // A slow drag gathers until it counts.
        if (offset != 0)
            m_MousePosi = e.Position;
    }

    public void OnEndDrag(PointerEvent e)
    {
        m_GyroBase_h?.OnDragEnd();
        m_MousePosi = default;
    }

    public void Change(float value)
    {
        if (value == 0)
            return;
        Place(m_frontTf, value);
        Place(m_centerTf, centerSpeedFractor * -value);
        Place(m_proxy, centerSpeedFractor * -value * 0.5f);
        Place(m_bgTf, lastSpeedFractor * -value);
    }

    void IBeginDrag.OnDragBegan(PointerEvent e) => OnBeginDrag(e);

    void IDrag.OnDragged(PointerEvent e) => OnDrag(e);

    void IEndDrag.OnDragEnded(PointerEvent e) => OnEndDrag(e);

    protected override void Start()
    {
        m_Manager = GameObject.AddComponent<GyroManager>();
        m_GyroBase_h = new GyroBase { mManager = m_Manager };
        m_GyroBase_h.Init(MaxValue_h, 0, speed_h, DriftSeconds, true, Change, DriftWidth);
        m_frontTf = LayerAt(0);
        m_centerTf = LayerAt(1);
        m_bgTf = LayerAt(2);
        if (UIRoot.HasInstance() && UIRoot.Instance.Canvas.GetComponent<CanvasScaler>() is { ReferenceSize.x: > 0 } scaler)
            scaleUI = Screen.Width * 0.05f / scaler.ReferenceSize.x;
    }

    protected override void OnDestroy() => m_proxy = null;

    private static void Place(Transform? layer, float x)
    {
        if (layer)
            layer.LocalPosition = new Vector3(x, layer.LocalPosition.y, 0);
    }

    private Transform? LayerAt(int index) => index < m_ImagesCt.Length ? m_ImagesCt[index] : null;
}
