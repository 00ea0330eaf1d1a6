using Brimhold.Engine;

namespace Brimhold.Toolkit.Effects;

/// <summary>Holds an effect back for a while, each time that it is shown.</summary>
public class DelayPlay : Behaviour
{
    public float delayTime = 1;

    /// <summary>Whether the object stays to be seen once the time is over.</summary>
    public bool ActiveSelf = true;

    private ParticleSystem? m_parSys;
    private TrailRenderer? m_trailRender;
    private float left;
    private bool isFresh;

    protected override void Awake()
    {
        m_parSys = GetComponent<ParticleSystem>();
        m_trailRender = GetComponentInChildren<TrailRenderer>();
    }

    protected override void OnEnable()
    {
        isFresh = true;
        Hold();
    }

    protected override void Update()
    {
        if (isFresh)
        {
            (left, isFresh) = (delayTime, false);
            // Somebody may have let it play as soon as it was shown.
            Hold();
        }
        else if (left >= 0)
        {
            left -= Time.DeltaTime;
            if (left < 0)
                Begin();
        }
    }

    /// <summary>It waits at its beginning, and so do its parts, which are switched on only after this.</summary>
    private void Hold()
    {
        if (m_parSys)
        {
            m_parSys.Play();
            m_parSys.Pause();
        }
        ShowTrail(false);
    }

    private void Begin()
    {
        if (m_parSys)
            m_parSys.Play();
        ShowTrail(true);
        if (GameObject.ActiveSelf != ActiveSelf)
            GameObject.SetActive(ActiveSelf);
    }

    private void ShowTrail(bool isShown)
    {
        if (m_trailRender)
            m_trailRender.enabled = isShown;
    }
}
