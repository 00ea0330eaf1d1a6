using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn.Runtime;

namespace Brimhold.Game.Cutscene;

/// <summary>Plays timelines for the scripts, one at a time, with the objects that they hand over. It outlives the scenes.</summary>
public class TimeLineMgr : TSingleton<TimeLineMgr>
{
    public Director? director;
    public TimeLineHelper? helper;

    /// <summary>Gets a timeline's name when it has ended, was stopped, or another has taken its place.</summary>
    public Action<string?>? completeCB;

    private GameObject? _goTl;
    private bool _isPlaying;

    /// <summary>Loads timelines, so that <see cref="Changetimeline"/> finds them.</summary>
    public void AddPlayables(List<string>? timelinePathList)
    {
        if (timelinePathList is null)
            Log.Error("timelinePathList is null");
        else
            helper?.AddPlayables(timelinePathList);
    }

    /// <summary>Plays another timeline from its beginning.</summary>
    /// <param name="tarckNameList">The tracks to which the objects belong, in the same order.</param>
    public void Changetimeline(string? timelinename, List<string>? tarckNameList, List<EngineObject?>? goList)
    {
        if (tarckNameList is null || goList is null || string.IsNullOrEmpty(timelinename) || helper?.Switch(timelinename) != true)
            return;
        for (var i = 0; i < Math.Min(tarckNameList.Count, goList.Count); i++)
            helper.SetBinding(tarckNameList[i], goList[i]);
        helper.Play();
    }

    /// <inheritdoc cref="TimeLineHelper.SetReferenceValue"/>
    public void SetReferenceValue(List<string>? tarckNameList, List<EngineObject?>? goList)
    {
        for (var i = 0; i < Math.Min(tarckNameList?.Count ?? 0, goList?.Count ?? 0); i++)
            helper?.SetReferenceValue(tarckNameList![i], goList![i]);
    }

    public void StopCurTimeline() => helper?.Stop();

    public void AddStoppedListener(Action<Director>? listener)
    {
        if (director is not null)
            director.Stopped += listener;
    }

    public void RemoveStoppedListener(Action<Director>? listener)
    {
        if (director is not null)
            director.Stopped -= listener;
    }

    public string? GetCurPlayAssetName() => director ? NameOf(director) : null;

    public bool IsPalying() => _isPlaying;

    public ResourceLoader? GetLoader() => helper?.GetLoader();

    public void PlayCallback(Director played) => _isPlaying = true;

    public void StopCallback(Director stopped)
    {
        _isPlaying = false;
        completeCB?.Invoke(NameOf(stopped));
    }

    protected override void OnInit()
    {
        (completeCB, _isPlaying) = (null, false);
        _goTl = new GameObject("TimeLineMgr");
        _goTl.DontDestroyOnLoad();
        director = _goTl.AddComponent<Director>();
        director.Played += PlayCallback;
        director.Stopped += StopCallback;
        helper = new TimeLineHelper(director);
    }

    protected override void OnDispose()
    {
        completeCB = null;
        if (director is not null)
        {
            director.Played -= PlayCallback;
            director.Stopped -= StopCallback;
        }
        helper?.Remove();
        EngineObject.DestroyNow(_goTl);
        (director, helper, _goTl) = (null, null, null);
    }

    /// <summary>Also of a timeline that was unloaded while it played.</summary>
    private static string? NameOf(Director playing) => playing.Timeline?.Name;
}
