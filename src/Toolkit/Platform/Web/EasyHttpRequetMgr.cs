using System;
using System.Collections.Generic;
using System.Globalization;
using Brimhold.Engine;
using Brimhold.Framework.Util;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using Quarn.Runtime;
using Quarn.Runtime.Util;

namespace Plateform;

/// <summary>
/// Web requests of the scripts, under numbers of their own. Each that is taken is answered with event 23; a few run at once, the others wait.
/// </summary>
public class EasyHttpRequetMgr : TSingleton<EasyHttpRequetMgr>
{
    public enum LogicType
    {
        Normal = 0,
        Translator = 1,
        Hero = 2,
        CDKey = 3,
    }

    private const int MostRunning = 10;

    /// <summary>In bytes: these are texts.</summary>
    private const int LongestAnswer = 8 << 20;

    private readonly Queue<ReqVo> m_listWait = [];
    private readonly Dictionary<short, ReqVo> m_dict = new(MostRunning + 1);

    // What was signed last. Several requests may use it.
    private string CdKey_code = "", CdKey_mpid = "", CdKey_timestame = "", CdKey_sign = "";

    private sealed record ReqVo(WebRequest WebReq, short SeqId);

    /// <param name="seqId">One that is under way is refused without an answer, as is a negative one.</param>
    /// <param name="url">A page of the web; any other address fails.</param>
    public void CreateHttpRequest(short seqId, string url, LogicType type)
    {
        if (seqId < 0 || string.IsNullOrEmpty(url) || IsRefused(seqId))
            return;
        // The engine would also read files. Like any other failure this one is told later, when the caller knows his number.
        if (!Uri.TryCreate(url, UriKind.Absolute, out var address) || address.Scheme is not ("http" or "https"))
            url = "not of the web: " + url;
        var request = new ReqVo(MakeRequest(url, type), seqId);
        if (m_dict.Count > MostRunning)
            m_listWait.Enqueue(request);
        else
            Start(request);
    }

    /// <summary>In every frame.</summary>
    public void Update()
    {
        if (m_dict.Count < MostRunning && m_listWait.TryDequeue(out var next) && !IsRefused(next.SeqId))
            Start(next);
    }

    /// <summary>Forgets all requests without an answer.</summary>
    public void ClearAll()
    {
        foreach (var running in m_dict.Values)
            running.WebReq.Dispose();
        m_dict.Clear();
        m_listWait.Clear();
    }

    /// <summary>Signs a gift code, for this player and this time.</summary>
    internal string SignCdKey(string code, string mpid, string secret)
    {
        (CdKey_code, CdKey_mpid) = (code, mpid);
        CdKey_timestame = Math.Round((DateTime.UtcNow - DateTime.UnixEpoch).TotalSeconds).ToString(CultureInfo.InvariantCulture);
        var signed = string.Join('&', Array.ConvertAll(CdKeyFields(), field => $"{field.Name}={field.Value}"));
        CdKey_sign = Util.GetMd5Hash(signed + secret);
        // With code and signature anybody could redeem it.
        Log.Info("---params:{0} characters, signed", signed.Length);
        return CdKey_sign;
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        ClearAll();
    }

    private WebRequest MakeRequest(string url, LogicType type)
    {
        if (type is not (LogicType.CDKey or LogicType.Translator))
            return WebRequest.Get(url);
        var form = new WebForm();
        if (type == LogicType.CDKey)
        {
            foreach (var (name, value) in CdKeyFields())
                form.AddField(name, value);
            form.AddField("sign", CdKey_sign);
            return WebRequest.Post(url, form);
        }
        form.AddField("key", ClientSettings.Get("GAME_TRANSLATOR_KEY"));
        var request = WebRequest.Post(url, form);
        request.SetHeader("X-Android-Package", ClientSettings.Get("GAME_TRANSLATOR_PACKAGE"));
        request.SetHeader("X-Android-Cert", ClientSettings.Get("GAME_TRANSLATOR_CERT"));
        return request;
    }

    /// <summary>In the order in which they are signed.</summary>
    private (string Name, string Value)[] CdKeyFields() =>
    [
        ("char_id", GameUserInfoHelper.ShareInstance().GameCharacter.GetCharId()),
        ("code", CdKey_code),
        ("game_id", Global.GetGameId()),
        ("mp_id", CdKey_mpid),
        ("server_id", GameUserInfoHelper.ShareInstance().Serverid.ToString(CultureInfo.InvariantCulture)),
        ("timestamp", CdKey_timestame),
        ("user_id", TivGameProperty.Instance.ZevId.ToString(CultureInfo.InvariantCulture)),
    ];

    /// <summary>Asked again when a request has waited: another with its number may have begun meanwhile.</summary>
    private bool IsRefused(short seqId)
    {
        if (!m_dict.ContainsKey(seqId))
            return false;
        Log.Error("EasyHttpRequetMgr出现重复的Key");
        return true;
    }

    private void Start(ReqVo request)
    {
        m_dict.Add(request.SeqId, request);
        request.WebReq.LongestAnswer = LongestAnswer;
        request.WebReq.Send().completed += _ => OnCompleted(request);
    }

    private void OnCompleted(ReqVo request)
    {
        // First, because the scripts may ask again under the same number. One that was cleared is no longer there.
        if (m_dict.GetValueOrDefault(request.SeqId) != request)
            return;
        m_dict.Remove(request.SeqId);
        var error = request.WebReq.Error;
        if (error.Length > 0)
            Log.Info("----HttpError:{0}  {1}", request.WebReq.Address, error);
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_HttpDownLoad, request.SeqId, request.WebReq.Text, error.Length > 0);
    }
}
