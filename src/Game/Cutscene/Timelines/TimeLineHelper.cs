using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn.Runtime;

namespace Brimhold.Game.Cutscene;

/// <summary>Keeps loaded timelines for one director, and finds the tracks and clips of the one that it plays.</summary>
public class TimeLineHelper
{
    private readonly Dictionary<string, TimelineTrack> bindings = [];
    /// <summary>By their tracks' names and their own.</summary>
    private readonly Dictionary<string, Dictionary<string, TimelineClip>> clips = [];
    private readonly Dictionary<string, Timeline> playables = [];
    private ResourceLoader? _loader;

    /// <summary>What was loaded before <see cref="Remove"/> is loaded again: it may be gone at any time.</summary>
    private readonly HashSet<string> loaded = [];

    private Director? director;
    private bool isSwitching;

    /// <summary>For scripts, which then tell the director.</summary>
    public TimeLineHelper()
    {
    }

    public TimeLineHelper(Director director) => Init(director);

    /// <summary>Begins anew, for that director. Without one nothing is played.</summary>
    public void Init(Director? pd)
    {
        director = pd;
        bindings.Clear();
        clips.Clear();
        playables.Clear();
        loaded.Clear();
    }

    public void AddPlayables(List<string> names)
    {
        foreach (var name in names)
        {
            if (string.IsNullOrEmpty(name))
                Log.Error("playableAsset name is null");
            else if (!loaded.Contains(name))
                GetLoader().LoadAsset(name, asset => Add(name, asset as Timeline), ResourceLoadMethod.Sync);
        }
    }

    /// <summary>Puts a loaded timeline in place of the present one, which is stopped.</summary>
    /// <returns>false when it isn't there or can't be used; then nothing has changed.</returns>
    public bool Switch(string assetName)
    {
        // Whoever hears of the old one's end and wants to begin another one comes too late: this one follows.
        if (isSwitching || !director)
            return false;
        if (!playables.TryGetValue(assetName, out var asset) || !asset)
        {
            Log.Error("No Asset exist!");
            return false;
        }
        var names = new HashSet<string>();
        foreach (var (name, _) in asset.Outputs)
        {
            if (names.Add(name))
                continue;
            Log.Error("The timeline {0} has two tracks called {1}", assetName, name);
            return false;
        }
        isSwitching = true;
        director.Stop();
        director.Timeline = asset;
        isSwitching = false;
        bindings.Clear();
        clips.Clear();
        foreach (var (name, track) in asset.Outputs)
        {
            bindings.Add(name, track);
            foreach (var clip in track.Clips)
            {
                if (!clips.TryGetValue(name, out var ofTrack))
                    clips.Add(name, ofTrack = []);
                ofTrack.TryAdd(clip.name, clip);
            }
        }
        return true;
    }

    /// <param name="o">An object or one of its components.</param>
    public void SetBinding(string? trackName, EngineObject? o)
    {
        if (string.IsNullOrEmpty(trackName))
            Log.Error("trackName is null");
        else if (!o)
            Log.Error("SetBinding obj is null");
        else if (!bindings.TryGetValue(trackName, out var track))
            Log.Error("{0} is not found in bindings dict", trackName);
        else
            director?.SetBinding(track, o);
    }

    /// <summary>Hands over the object that a control clip leads. It is the clip that has the name of its track.</summary>
    public void SetReferenceValue(string trackName, EngineObject? o)
    {
        if (clips.TryGetValue(trackName, out var ofTrack) && ofTrack.GetValueOrDefault(trackName) is ControlClip control)
            director?.SetReference(control.source, o);
    }

    /// <returns>null when there is none, or it is of another kind.</returns>
    public T? GetTrack<T>(string trackName) where T : TimelineTrack => bindings.GetValueOrDefault(trackName) as T;

    /// <inheritdoc cref="GetTrack"/>
    public T? GetClip<T>(string trackName, string clipName) where T : TimelineClip
    {
        if (clips.TryGetValue(trackName, out var ofTrack) && ofTrack.TryGetValue(clipName, out var clip))
            return clip as T;
        Log.Error("GetClip Error, Track does not contain clip, trackName: " + trackName + ", clipName: " + clipName);
        return null;
    }

    public ResourceLoader GetLoader() => _loader ??= ResourceLoader.Create();

    /// <summary>Lets the timelines be unloaded. One that plays goes on.</summary>
    public void Remove()
    {
        ResourceLoader.Destroy(_loader);
        _loader = null;
        loaded.Clear();
    }

    public void Play()
    {
        if (!isSwitching)
            director?.Play();
    }

    public void pause() => director?.Pause();

    public void Stop() => director?.Stop();

    public void Resume() => director?.Resume();

    private void Add(string name, Timeline? timeline)
    {
        if (timeline)
        {
            playables[name] = timeline;
            loaded.Add(name);
        }
        else
        {
            Log.Error(name + " playableAsset is null");
        }
    }
}
