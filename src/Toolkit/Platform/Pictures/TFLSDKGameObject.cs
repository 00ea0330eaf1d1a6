using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn.Runtime;

namespace Plateform;

/// <summary>Loads the announcements for the platform's helper, which outlives the game's scenes.</summary>
public class TFLSDKGameObject : Behaviour
{
    private HttpRequestRes? httpRes;
    private Action<string>? callback;

    /// <param name="configUrl">A page of the web.</param>
    /// <param name="callback">Gets the text, or an empty one. A later call takes the place of one that is under way.</param>
    public void LoadAnnotice(string configUrl, Action<string>? callback)
    {
        // The engine would also read files.
        if (!Uri.TryCreate(configUrl, UriKind.Absolute, out var address) || address.Scheme is not ("http" or "https"))
        {
            callback?.Invoke("");
            return;
        }
        httpRes ??= new HttpRequestRes();
        this.callback = callback;
        httpRes.AddRequestDataTask(configUrl, null, Finish, HttpReqType.REQ_TYPE_GET);
    }

    protected override void Awake() => SceneManager.KeepAcrossScenes(GameObject);

    protected override void Update() => httpRes?.Update(0);

    private void Finish(bool isLoaded, string text)
    {
        Log.Info($" get notice config callback, ret:{isLoaded},text:{text?.Length} characters");
        httpRes?.Close();
        httpRes = null;
        callback?.Invoke(isLoaded ? text ?? "" : "");
    }
}
