using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Settings;
using Quarn.Modular.Ioc;
using Quarn.Runtime;
using Quarn.Runtime.Driving.Time;

namespace Brimhold.Toolkit.Effects;

/// <summary>
/// Plays effects that come from the pool and go back there: after their time, or when they are cleared. The quality level says how many may
/// play at once and which variant of an effect is taken. Who asks for one that isn't to be had is told with null.
/// </summary>
public abstract partial class EffectHelper
{
    /// <summary>Endings of the variants for the levels 1, 2 and 3.</summary>
    private static readonly string[] LvStr = ["_Level_1", "_Level_2", ""];

    private static readonly Dictionary<int, GameObject> _idMap = [];
    private static readonly Dictionary<int, int> _timerMap = [];

    /// <summary>By their timers: the effects whose time runs, and who wants to know when it is over.</summary>
    private static readonly Dictionary<int, (int Id, Action? Completed)> timed = [];
    private static readonly Action<int> onTimeOver = TimeOver;
    private static readonly Dictionary<(string Name, int Level), string> variants = [];
    private static readonly Dictionary<int, Tween> ways = [];
    private static readonly HashSet<int> _toShowHashSet = [];
    private static int _curId, counted;

    /// <summary>Numbers begin anew with each <see cref="Clear"/>, so a late arrival needs to know of which run it is.</summary>
    private static int run;

    static EffectHelper() => GameSession.Ending += Clear;

    /// <summary>Those that play, with what others have counted.</summary>
    public static int effectCount => _idMap.Count + counted;

    /// <param name="bAsync">Whether it may come some frames later.</param>
    /// <param name="time">Seconds after which it goes; 0: when it is cleared.</param>
    /// <param name="callback">Gets the effect, or null.</param>
    /// <param name="CompleteFunc">Called when its time is over.</param>
    /// <returns>The number by which it can be cleared; 0 when there are too many already.</returns>
    public static int PlayFollowEffect(string name, bool bAsync, float time, GameObject? follow, Action<GameObject?>? callback = null, Action? CompleteFunc = null) =>
        Request(name, bAsync, new Wish(time, callback, CompleteFunc, default, follow, true));

    /// <inheritdoc cref="PlayFollowEffect"/>
    public static int PlayStaticPosEffect(string name, bool bAsync, float time, Vector3 pos, Action<GameObject?>? callback = null, Action? CompleteFunc = null)
    {
        if (IsNamed(name, nameof(PlayStaticPosEffect)))
            return Request(name, bAsync, new Wish(time, callback, CompleteFunc, pos));
        callback?.Invoke(null);
        return 0;
    }

    /// <summary>Lets an effect fly from one place to another.</summary>
    /// <param name="ease">An <see cref="Ease"/>.</param>
    /// <param name="completed">Called on arrival; never when no effect came.</param>
    public static void PlayMoveEffect(string name, bool bAsync, Vector3 pos, Vector3 ensPos, float moveTime, int ease, Action? completed = null) =>
        PlayStaticPosEffect(name, bAsync, 0, pos, effect =>
        {
            if (!effect)
                return;
            effect.Transform.Forward = ensPos - pos;
            ways[IdOf(effect)] = Tweens.Move(effect.Transform, ensPos, moveTime).SetEase(ease).OnComplete(() =>
            {
                RecyleEffect(effect);
                completed?.Invoke();
            });
        });

    /// <summary>For the interface: not counted, without a number, and given back by whoever asked.</summary>
    /// <param name="objId">Noted on the effect's <see cref="AssetItem"/>.</param>
    public static void PlayUIEffect(string name, bool bAsync, Action<GameObject?>? callback, int objId)
    {
        if (!IsNamed(name, nameof(PlayUIEffect)) || Pool is not { } pool)
        {
            callback?.Invoke(null);
            return;
        }
        pool.RequestAsset(GetEffectLodName(name), bAsync, asset =>
        {
            var effect = asset as GameObject;
            if (!effect || callback is null)
            {
                effect.CustomSetActive(false);
                pool.RecyleAsset(asset);
                callback?.Invoke(null);
                return;
            }
            effect.CustomSetActive(true);
            Marker(effect).itemId = objId;
            callback(effect);
        });
    }

    /// <summary>Ends an effect, or lets one that is still on its way go back at once.</summary>
    public static void ClearById(int effectId)
    {
        _toShowHashSet.Remove(effectId);
        StopTimer(effectId);
        if (ways.Remove(effectId, out var way))
            way.Kill();
        if (_idMap.Remove(effectId, out var effect))
            GiveBack(effect);
    }

    public static void RecyleEffect(GameObject? effect)
    {
        if (effect)
            ClearById(IdOf(effect));
        else
            Log.Error("EffectHelper.RecyleEffect effect is null!");
    }

    /// <summary>Ends all effects that play or are on their way.</summary>
    public static void Clear()
    {
        foreach (var id in _timerMap.Keys)
            StopTimer(id);
        foreach (var way in ways.Values)
            way.Kill();
        foreach (var effect in _idMap.Values)
            GiveBack(effect);
        ways.Clear();
        _idMap.Clear();
        _toShowHashSet.Clear();
        timed.Clear();
        variants.Clear();
        (_curId, counted) = (0, 0);
        run++;
    }

    public static void SetEffectActive(GameObject? effect, bool active) => effect.CustomSetActive(active);

    /// <summary>The best variant that there is up to the present quality level; the name itself if there is none.</summary>
    public static string GetEffectLodName(string name)
    {
        for (var level = Math.Min((int)GraphicQualitySetting.ParticleLevel, LvStr.Length); level > 0; level--)
        {
            if (!variants.TryGetValue((name, level), out var variant))
                variants[(name, level)] = variant = name + LvStr[level - 1];
            if (AssetPoolModule.assetPoolModule is { } pool && pool.IsAssetExist(variant))
                return variant;
        }
        return name;
    }

    /// <returns>Whether one more may play.</returns>
    public static bool CheckParticleLimit()
    {
        var most = GraphicQualitySetting.ParticleMaxCount;
        if (most == -1 || effectCount < most)
            return true;
        ForgetEnded();
        return effectCount < most;
    }

    /// <summary>Counts one that somebody else plays.</summary>
    public static void CollectParticle() => counted++;

    /// <summary>Takes back one <see cref="CollectParticle"/>.</summary>
    public static void GrabParticle() => counted = Math.Max(0, counted - 1);

    private static IAssetPoolService? Pool => IoCRepository.Instance.Get<IAssetPoolService>();

    private static int Request(string name, bool bAsync, in Wish wish)
    {
        if (!CheckParticleLimit() || Pool is not { } pool)
        {
            wish.Callback?.Invoke(null);
            return 0;
        }
        var id = ++_curId;
        _toShowHashSet.Add(id);
        pool.RequestAsset(GetEffectLodName(name), bAsync, Order.For(id, wish));
        return id;
    }

    private static void Show(EngineObject? asset, int id, int asked, in Wish wish)
    {
        var effect = asset as GameObject;
        if (asked != run || !_toShowHashSet.Remove(id))
        {
            GiveBack(asset);
            return;
        }
        if (!effect || !wish.Place(effect.Transform))
        {
            GiveBack(asset);
            wish.Callback?.Invoke(null);
            return;
        }
        effect.Transform.LocalScale = Vector3.One;
        effect.CustomSetActive(true);
        Marker(effect);
        _idMap[id] = effect;
        if (wish.Time > 0)
        {
            var timer = TimerManager.Instance.AddTimer(wish.Time, onTimeOver);
            _timerMap[id] = timer;
            timed[timer] = (id, wish.Completed);
        }
        wish.Callback?.Invoke(effect);
    }

    private static void TimeOver(int timer)
    {
        if (!timed.Remove(timer, out var effect))
            return;
        _timerMap.Remove(effect.Id);
        ClearById(effect.Id);
        effect.Completed?.Invoke();
    }

    /// <summary>Whoever was followed may have taken effects along into its end. Their timers go on: somebody may wait for them.</summary>
    private static void ForgetEnded()
    {
        foreach (var (id, effect) in _idMap)
        {
            if (effect)
                continue;
            _idMap.Remove(id);
            ways.Remove(id);
        }
    }

    /// <param name="asset">What has been lent, although it may be no effect.</param>
    private static void GiveBack(EngineObject? asset)
    {
        (asset as GameObject).CustomSetActive(false);
        Pool?.RecyleAsset(asset);
    }

    private static void StopTimer(int id)
    {
        if (!_timerMap.Remove(id, out var timer))
            return;
        timed.Remove(timer);
        if (TimerManager.HasInstance())
            TimerManager.Instance.RemoveTimer(timer);
    }

    /// <returns>0 for an effect that plays by no number</returns>
    private static int IdOf(GameObject effect)
    {
        foreach (var (id, known) in _idMap)
        {
            if (ReferenceEquals(known, effect))
                return id;
        }
        return 0;
    }

    private static AssetItem Marker(GameObject effect) => effect.GetComponent<AssetItem>() ?? effect.AddComponent<AssetItem>();

    private static bool IsNamed(string name, string caller)
    {
        if (!string.IsNullOrEmpty(name))
            return true;
        Log.Warn("{0} name=NullOrEmpty", caller);
        return false;
    }
}
