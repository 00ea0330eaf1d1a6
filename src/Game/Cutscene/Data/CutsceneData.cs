using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

[Flags]
public enum EGroupFlag : ushort
{
    /// <summary>Its tracks aren't played.</summary>
    UnActive = 1,
}

/// <summary>One part of a cutscene: groups of tracks, each group for one actor.</summary>
public class CutsceneData
{
    public string name = "";
    public ushort id;
    /// <summary>For the authors: it plays with the game's own frames.</summary>
    public int frameRate = 60;
    public List<Group> groups = [];

    /// <param name="content">Null when the fields are filled already, and only the tracks are still to be built.</param>
    /// <returns>false for data that can't be read; it has been logged.</returns>
    public bool OnDeserialize(string? content = null) => Read(this, content, $"cutscene \"{name}\"", () =>
    {
        Mend(ref groups);
        groups.ForEach(group => group.OnDeserialize());
    });

    public int GetGroupCount() => groups.Count;

    public int GetTrackCount()
    {
        var count = 0;
        foreach (var group in groups)
            count += group.GetTrackCount();
        return count;
    }

    /// <returns>null also in a cutscene without a name.</returns>
    public Group? GetGroup(ushort groupId)
    {
        if (string.IsNullOrEmpty(name))
            return null;
        // Clips ask in every frame, so nothing may be allocated.
        foreach (var group in groups)
        {
            if (group.id == groupId)
                return group;
        }
        return null;
    }

    /// <summary>Seconds, with the groups that aren't played.</summary>
    public float GetDuration()
    {
        var longest = 0f;
        foreach (var group in groups)
            longest = Math.Max(longest, group.GetDuration());
        return longest;
    }

    /// <summary>A damaged text may have nothing where a list, or one of its entries, should be.</summary>
    internal static void Mend<T>(ref List<T> list) where T : class
    {
        list ??= [];
        list.RemoveAll(entry => entry is null);
    }

    private static bool Read(object target, string? content, string what, Action complete)
    {
        try
        {
            if (!string.IsNullOrEmpty(content))
                JsonMap.Fill(content, target);
            complete();
            return true;
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"reading {what}");
            return false;
        }
    }

    /// <summary>The tracks of one actor.</summary>
    public class Group
    {
        public string name = "";
        /// <summary>By which scripts and the cutscene's logic know it.</summary>
        public ushort id;
        /// <summary>The <see cref="CutsceneObjectBinder"/> in the scene that is its actor; 0 for none.</summary>
        public int binderId = -1;
        /// <summary>For the authors.</summary>
        public bool isGroup = true;
        public ushort groupFlag;
        public List<Track> tracks = [];

        /// <inheritdoc cref="CutsceneData.OnDeserialize"/>
        public bool OnDeserialize(string? jsonContent = null) =>
            Read(this, jsonContent, $"group \"{name}\"", () =>
            {
                Mend(ref tracks);
                tracks.ForEach(track => track.OnDeserialize());
            });

        public int GetTrackCount() => tracks.Count;

        public bool HasFlag(EGroupFlag flag) => (groupFlag & (ushort)flag) != 0;

        public float GetDuration()
        {
            var longest = 0f;
            foreach (var track in tracks)
            {
                foreach (var clip in track.clips)
                    longest = Math.Max(longest, clip.GetTime() + clip.GetDuration());
                foreach (var happens in track.events)
                    longest = Math.Max(longest, happens.GetTime());
            }
            return longest;
        }
    }

    /// <summary>Clips and events in a row.</summary>
    public class Track
    {
        public string trackName = "";
        public List<TrackData> datas = [];

        /// <summary>Made from <see cref="datas"/>.</summary>
        [NotStored] public readonly List<IBaseClip> clips = new(4);

        /// <inheritdoc cref="clips"/>
        [NotStored] public readonly List<IBaseEvent> events = new(4);

        /// <summary>An entry of an unknown kind is logged and left out.</summary>
        /// <inheritdoc cref="CutsceneData.OnDeserialize"/>
        public bool OnDeserialize(string? jsonContent = null)
        {
            Clear();
            return Read(this, jsonContent, $"track \"{trackName}\"", () => datas?.ForEach(Build));
        }

        public bool IsValidTrack() => clips.Count > 0 || events.Count > 0;

        public void Clear()
        {
            clips.Clear();
            events.Clear();
        }

        private void Build(TrackData data)
        {
            if (data.typeId == 0)
                return;
            if (data.type == EDataType.eClip)
            {
                if (CutsceneManager.CreateClip(data.typeId) is { } clip)
                    clips.Add((IBaseClip)Filled(clip, data.content));
                else
                    EngineLog.Error($"Create Clip Failed! typeId:{data.typeId}");
            }
            else if (data.type == EDataType.eEvent)
            {
                if (CutsceneManager.CreateEvent(data.typeId) is { } happens)
                    events.Add((IBaseEvent)Filled(happens, data.content));
                else
                    EngineLog.Error($"Create Event Failed! typeId:{data.typeId}");
            }
        }

        // A clip that is a value is filled inside its box.
        private static IDataer Filled(IDataer dataer, string? content)
        {
            if (dataer is ICustomSerialize custom)
                custom.OnDeserialize(content ?? "");
            else if (!string.IsNullOrEmpty(content))
                JsonMap.Fill(content, dataer);
            return dataer;
        }
    }

    /// <summary>A clip or an event as it is stored.</summary>
    public struct TrackData
    {
        public EDataType type;
        public ushort typeId;
        /// <summary>JSON.</summary>
        public string? content;
    }
}
