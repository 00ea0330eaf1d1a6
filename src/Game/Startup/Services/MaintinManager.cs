using Brimhold.Engine;
using Brimhold.Toolkit.Script;
using ORN.Framework.VO;
using Plateform;

namespace Brimhold.Game.Startup;

/// <summary>The panel that the player sees while the servers are closed: why, and how long still.</summary>
public class MaintinManager : Behaviour
{
    /// <summary>Seconds after which a reload without an answer has failed, so that another one can be asked for.</summary>
    private const double Patience = 10;
    private const int Day = 86400;
    private const int Hour = 3600;

    public Text? Text_Title;
    public Text? Text_Time;
    public Text? Text_Message;
    public Button? Btn_Rrefash;
    public Button? Btn_Facebook;

    private bool m_isMaintin;
    private int m_SpareTime;
    private double m_countBeginTime;
    private double m_countKeepTime;
    private bool m_isRequesting;
    private double requestedAt;

    /// <summary>Such as <c>1d 01:02:03</c>; days and hours only when there are some.</summary>
    public static string SecToString(int sec)
    {
        var days = sec >= Day ? $"{sec / Day}d " : "";
        sec %= Day;
        var hours = sec >= Hour ? $"{sec / Hour:00}:" : "";
        return $"{days}{hours}{sec % Hour / 60:00}:{sec % 60:00}";
    }

    /// <summary>Shows what the configuration says now, and closes the panel when the maintenance is over.</summary>
    public void SetView()
    {
        m_countBeginTime = Time.RealTime;
        m_isMaintin = false;
        m_SpareTime = 0;
        if (GameAnnouncementsHelper.primaryAppConf?.GetPrimaryAppConfParsedDataV2() is { } config && config.UnderMaintenance())
        {
            Text_Title.SetText("");
            Text_Message.SetText(config.MessagesContentMaintain ?? "");
            // Without an announced end there is nothing to count, but the servers are closed all the same.
            var end = config.MaintainTimePeriod.EndAt;
            var now = GameAnnouncementsHelper.standardTime is { Timestamp: not 0 } told ? told : ORNEasternStandardTime.Now();
            if (end != null)
                m_SpareTime = (int)long.Max(end.Timestamp - now.Timestamp, 0);
            m_isMaintin = end == null || m_SpareTime > 0;
            Text_Time.SetText(end == null ? "" : SecToString(m_SpareTime));
            LuaEventMgr.Instance.InvokeFunc((int)LuaEventDefine.LUA_GetCurrentSelectServerId);
        }
        if (!m_isMaintin)
            CompleteMaintain();
    }

    public void OnRefresh()
    {
        if (m_isRequesting)
            return;
        ViewUtil.ShowLoading();
        Request();
    }

    public void OnUpdateAppconfig()
    {
        m_isRequesting = false;
        ViewUtil.HideLoading();
        SetView();
    }

    /// <summary>The scripts close the panel.</summary>
    public void CompleteMaintain() => LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_CloseMaintinUI);

    protected override void Start()
    {
        Btn_Rrefash?.Clicked.Add(OnRefresh);
        SetView();
    }

    protected override void OnEnable()
    {
        GameMaintenanceHelper.OnLoadAppConf = OnUpdateAppconfig;
        Request();
    }

    protected override void OnDisable()
    {
        if (m_isRequesting && ViewUtil.IsLoading)
            ViewUtil.HideLoading(); // nobody hears the answer any more
        m_isRequesting = false;
        GameMaintenanceHelper.OnLoadAppConf = null;
    }

    protected override void Update()
    {
        var now = Time.RealTime;
        if (m_isRequesting && now - requestedAt > Patience)
        {
            m_isRequesting = false;
            ViewUtil.HideLoading();
        }
        if (m_SpareTime < 1 || now - m_countKeepTime < 1)
            return;
        m_countKeepTime = now;
        var left = m_SpareTime - (int)(now - m_countBeginTime);
        Text_Time.SetText(SecToString(int.Max(left, 0)));
        if (left >= 1)
            return;
        if (TivGameProperty.Instance.appConfigInfo != null)
            OnRefresh();
        else
            CompleteMaintain();
    }

    private void Request()
    {
        m_isRequesting = true;
        requestedAt = Time.RealTime;
        GameMaintenanceHelper.ReloadAppConfig();
    }
}

/// <summary>Refreshes the panel each time its own object is shown.</summary>
public class MaintinViewListener : Behaviour
{
    public MaintinManager? manager;

    protected override void OnEnable()
    {
        if (manager != null)
            manager.SetView();
    }
}
