using System;
using System.Collections.Generic;
using System.Linq;

namespace Brimhold.Engine;

/// <summary>A value of a component that clips change.</summary>
internal readonly record struct RigMember(string Path, string Component, string Member, bool IsSprite);

/// <summary>
/// All that a set of clips animates, each thing once, and where every track's value goes. Worked out once for the set and
/// shared by all figures that play it; <see cref="RigBinding"/> ties it to one figure.
/// </summary>
internal sealed class Rig
{
    private enum Way : byte
    {
        Member,
        Sprite,
        Rotation,
        EulerAngles,
        Position,
        Scale,
    }

    /// <summary>How one clip fills a pose.</summary>
    private sealed class Link
    {
        /// <summary>For each key table, the bone of each of its tracks.</summary>
        public required int[][] Tables;

        public required (ClipTrack Track, Way Way, int Index, int FirstSprite)[] Tracks;
        public required BoneParts[] BoneParts;
        public required bool[] HasValue;
    }

    private readonly AnimationClip[] clips;
    private readonly Link[] links;
    private readonly HashSet<string> reported = [];

    private Rig(AnimationClip[] clips)
    {
        this.clips = clips;
        var bones = new Dictionary<string, int>();
        var members = new Dictionary<RigMember, int>();
        var sprites = new List<Sprite?>();
        foreach (var clip in clips)
        {
            foreach (var path in clip.KeyTables.SelectMany(t => t.Rotations.Concat(t.Positions).Concat(t.Scales)))
                bones.TryAdd(path, bones.Count);
            foreach (var track in clip.Tracks)
            {
                if (WayOf(track) >= Way.Rotation)
                    bones.TryAdd(track.path, bones.Count);
                else
                    members.TryAdd(MemberOf(track), members.Count);
            }
        }
        Bones = [.. bones.Keys];
        Members = [.. members.Keys];
        Classes = Array.ConvertAll(Members, m => m.Component == nameof(GameObject) ? typeof(GameObject) : ClassNames.Find(m.Component, typeof(Component)));
        links = Array.ConvertAll(clips, clip => Connect(clip, bones, members, sprites));
        Sprites = [.. sprites];
    }

    /// <summary>Paths of the objects whose placement is animated.</summary>
    public string[] Bones { get; }

    public RigMember[] Members { get; }

    /// <summary>Those of the members; null where there is no such class.</summary>
    public Type?[] Classes { get; }

    /// <summary>A sprite's value in a pose is its index here; -1 is the one that the figure had before.</summary>
    public Sprite?[] Sprites { get; }

    /// <summary>The rig of these clips, in this order. It lives as long as the first of them.</summary>
    public static Rig For(AnimationClip[] clips)
    {
        if (clips.Length == 0)
            return new Rig(clips);
        foreach (var known in clips[0].Rigs)
        {
            if (known.clips.AsSpan().SequenceEqual(clips))
                return known;
        }
        var made = new Rig(clips);
        clips[0].Rigs.Add(made);
        return made;
    }

    public int IndexOf(AnimationClip? clip) => Array.IndexOf(clips, clip);

    /// <summary>Fills the pose with the clip's values at that time. The rest of it must hold the figure's own values.</summary>
    public void Sample(int clip, float time, Pose pose)
    {
        var link = links[clip];
        var tables = clips[clip].KeyTables;
        for (var i = 0; i < tables.Length; i++)
            tables[i].Sample(time, pose, link.Tables[i]);
        foreach (ref readonly var entry in link.Tracks.AsSpan())
            Sample(entry.Track, entry.Way, entry.Index, entry.FirstSprite, time, pose);
        link.BoneParts.CopyTo(pose.BoneParts, 0);
        link.HasValue.CopyTo(pose.HasValue, 0);
    }

    /// <summary>For a layer that moves only some objects: those at the paths and all below them.</summary>
    public bool[] MaskOf(string[] paths)
    {
        return [.. Bones.Concat(Members.Select(m => m.Path)).Select(IsInside)];

        bool IsInside(string path) => Array.Exists(paths, p => path.StartsWith(p, StringComparison.Ordinal) && (path.Length == p.Length || path[p.Length] == '/'));
    }

    /// <summary>Tells once for all figures what one of them lacks.</summary>
    public void ReportMissing(string what, GameObject figure)
    {
        if (!reported.Add(what))
            return;
        var names = string.Join(", ", clips.Take(3).Select(c => $"\"{c.Name}\"")) + (clips.Length > 3 ? ", ..." : "");
        EngineLog.Warn($"The clips {names} animate {what}, which isn't there in \"{figure.Name}\"");
    }

    private static void Sample(ClipTrack track, Way way, int index, int firstSprite, float time, Pose pose)
    {
        Vector4 value;
        switch (way)
        {
            case Way.Member:
                track.Sample(time, ref pose.Values[index]);
                break;
            case Way.Sprite:
                pose.Values[index].x = firstSprite + SpriteKey.Find(track.sprites, time);
                break;
            case Way.Rotation:
                var turn = pose.Bones[index].rotation;
                value = new Vector4(turn.x, turn.y, turn.z, turn.w);
                track.Sample(time, ref value);
                pose.Bones[index].rotation = new Quaternion(value.x, value.y, value.z, value.w).Normalized;
                break;
            case Way.EulerAngles:
                // Only a part that has no curve needs the angles that the object has now.
                value = track.x is null || track.y is null || track.z is null ? pose.Bones[index].rotation.EulerAngles : default(Vector4);
                track.Sample(time, ref value);
                pose.Bones[index].rotation = Quaternion.Euler(value.x, value.y, value.z);
                break;
            case Way.Position:
                value = pose.Bones[index].position;
                track.Sample(time, ref value);
                pose.Bones[index].position = new Vector3(value.x, value.y, value.z);
                break;
            case Way.Scale:
                value = pose.Bones[index].scale;
                track.Sample(time, ref value);
                pose.Bones[index].scale = new Vector3(value.x, value.y, value.z);
                break;
        }
    }

    private static Link Connect(AnimationClip clip, Dictionary<string, int> bones, Dictionary<RigMember, int> members, List<Sprite?> sprites)
    {
        var link = new Link
        {
            Tables = Array.ConvertAll(clip.KeyTables, t => t.Rotations.Concat(t.Positions).Concat(t.Scales).Select(p => bones[p]).ToArray()),
            Tracks = new (ClipTrack, Way, int, int)[clip.Tracks.Length],
            BoneParts = new BoneParts[bones.Count],
            HasValue = new bool[members.Count],
        };
        foreach (var table in clip.KeyTables)
        {
            Mark(table.Rotations, BoneParts.Rotation);
            Mark(table.Positions, BoneParts.Position);
            Mark(table.Scales, BoneParts.Scale);
        }
        for (var i = 0; i < clip.Tracks.Length; i++)
        {
            var track = clip.Tracks[i];
            var way = WayOf(track);
            link.Tracks[i] = (track, way, way >= Way.Rotation ? bones[track.path] : members[MemberOf(track)], sprites.Count);
            sprites.AddRange(track.sprites.Select(s => s.sprite));
            if (way >= Way.Rotation)
                link.BoneParts[bones[track.path]] |= PartOf(way);
            else
                link.HasValue[members[MemberOf(track)]] = true;
        }
        return link;

        void Mark(string[] paths, BoneParts part)
        {
            foreach (var path in paths)
                link.BoneParts[bones[path]] |= part;
        }
    }

    private static BoneParts PartOf(Way way) => way switch
    {
        Way.Position => BoneParts.Position,
        Way.Scale => BoneParts.Scale,
        _ => BoneParts.Rotation,
    };

    private static RigMember MemberOf(ClipTrack track) => new(track.path, track.component, track.member, track.sprites.Length > 0);

    private static Way WayOf(ClipTrack track)
    {
        if (track.sprites.Length > 0)
            return Way.Sprite;
        if (track.component is not (nameof(Transform) or nameof(RectTransform)))
            return Way.Member;
        return track.member.ToLowerInvariant() switch
        {
            "localrotation" => Way.Rotation,
            "localeulerangles" => Way.EulerAngles,
            "localposition" => Way.Position,
            "localscale" => Way.Scale,
            _ => Way.Member,
        };
    }
}
