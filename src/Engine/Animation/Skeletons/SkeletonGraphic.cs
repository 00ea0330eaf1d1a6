/*
 * Plays the animations of a skeleton by moving clocks in Step and working out the whole pose anew
 * in BuildMesh. Step, Change and the Data setter just mark the vertices dirty. BuildMesh then sets
 * bones and parts to rest, adds the animation that is fading out and the one that plays, turns the
 * bones into axes from parent to child, and adds a quad for each part with a sprite. No pose is
 * carried from one build to the next: it follows from the skeleton, the two animation indexes,
 * their times and the progress of the mix.
 */
using System;

namespace Brimhold.Engine;

/// <summary>Shows a flat figure in a canvas and plays its animations. The figure's origin is the rectangle's pivot.</summary>
public class SkeletonGraphic : MaskableGraphic, IStepped
{
    private struct BoneState
    {
        public Vector2 Position, Scale;
        public float Rotation;
    }

    private struct PartState
    {
        public Sprite? Sprite;
        public float Alpha;
    }

    /// <summary>Where a bone has taken x, y and the origin.</summary>
    private readonly record struct Axes(Vector2 X, Vector2 Y, Vector2 Origin)
    {
        public static readonly Axes Whole = new(new Vector2(1, 0), new Vector2(0, 1), default);

        public Vector2 Map(Vector2 point) => X * point.x + Y * point.y + Origin;

        /// <summary>
        /// The child's origin is mapped by the parent's axes, then the axes are turned and
        /// stretched along themselves. Inside Whole, position (10, 0), 90 degrees and scale (2, 1)
        /// give X (0, 2), Y (-1, 0) and origin (10, 0), so the point (1, 0) lands on (10, 2).
        /// </summary>
        public Axes Inner(Vector2 position, float degrees, Vector2 scale)
        {
            var (sin, cos) = MathF.SinCos(degrees * Maths.DegToRad);
            return new Axes((X * cos + Y * sin) * scale.x, (Y * cos - X * sin) * scale.y, Map(position));
        }
    }

    [Stored] private SkeletonData? data;

    /// <summary>Plays from the start, looping.</summary>
    [Stored] private string animation = "";

    [Stored] private float speed = 1;
    [Stored] private bool frozen;

    /// <summary>
    /// Indexes into the skeleton's animations, -1 for none. The second is the one that fades out
    /// during a mix.
    /// </summary>
    private int playing = -1, before = -1;
    private bool loops, loopsBefore;
    private float time, timeBefore, mixed, mixSeconds;
    private BoneState[] bones = [];
    private PartState[] parts = [];
    private Axes[] axes = [];

    /// <summary>
    /// StepList takes a slot of 0 or more as already joined and ignores the Add, so it must begin
    /// at -1.
    /// </summary>
    int IStepped.StepSlot { get; set; } = -1;

    public SkeletonData? Data
    {
        get => data;
        set
        {
            data = value;
            // The indexes count the animations of the former skeleton and would point at wrong
            // ones, or past the end, in the new one.
            playing = before = -1;
            MarkVerticesDirty();
        }
    }

    public float Speed
    {
        get => speed;
        set => speed = value;
    }

    /// <summary>Keeps the present pose.</summary>
    public bool Frozen
    {
        get => frozen;
        set => frozen = value;
    }

    /// <summary>The name of what plays; empty when nothing does.</summary>
    public string Animation => playing < 0 ? "" : data!.Animations[playing].name;

    /// <param name="mix">Seconds over which the figure changes from its present movement to the new one.</param>
    /// <returns>false when the skeleton has no animation of that name</returns>
    public bool Play(string name, bool loop = true, float mix = 0)
    {
        if (data is null || data.IndexOf(name) is not (>= 0 and var wanted))
            return false;
        Change(wanted, loop, mix);
        return true;
    }

    /// <summary>Lets the figure come to rest.</summary>
    public void PlayNothing(float mix) => Change(-1, false, mix);

    protected internal override void OnSwitchedOn()
    {
        base.OnSwitchedOn();
        AnimationSystem.Skeletons.Add(this);
        // An animation that was under way when the graphic was switched off goes on from its time
        // instead of starting over.
        if (playing < 0 && animation.Length > 0)
            Play(animation);
    }

    protected internal override void OnSwitchedOff()
    {
        AnimationSystem.Skeletons.Remove(this);
        base.OnSwitchedOff();
    }

    void IStepped.Step()
    {
        // With nothing playing, steps still go on while an earlier animation fades out to rest.
        if (frozen || playing < 0 && before < 0 || !data)
            return;
        var seconds = Time.DeltaTime * speed;
        time += seconds;
        timeBefore += seconds;
        // The absolute value lets a mix end also when the speed is negative. The mix follows the
        // speed: at 2, a mix of 1 second is over after half a second.
        mixed += MathF.Abs(seconds);
        if (mixed >= mixSeconds)
            before = -1;
        MarkVerticesDirty();
    }

    protected override void BuildMesh(MeshBuilder builder)
    {
        if (!data)
            return;
        Rest(data);
        // An earlier animation is set just when the mix is longer than 0, so this never divides by
        // zero. After 0.25 of 1 second the new one has a share of 0.25 and the old one 0.75.
        var share = before >= 0 ? mixed / mixSeconds : 1;
        if (before >= 0)
            Add(data, before, timeBefore, loopsBefore, 1 - share);
        if (playing >= 0)
            Add(data, playing, time, loops, share);
        for (var i = 0; i < bones.Length; i++)
        {
            // A parent stands earlier in the list than its children, so its axes are already those
            // of this build.
            var above = data.Parents[i] < 0 ? Axes.Whole : axes[data.Parents[i]];
            axes[i] = above.Inner(bones[i].Position, bones[i].Rotation, bones[i].Scale);
        }
        for (var i = 0; i < parts.Length; i++)
        {
            if (parts[i].Sprite is { IsDestroyed: false } sprite)
                AddPart(builder, data.Parts[i], sprite, parts[i].Alpha, data.Holders[i] < 0 ? Axes.Whole : axes[data.Holders[i]]);
        }
    }

    /// <summary>
    /// The outgoing animation must be taken over before the new one replaces it. At most two mix: a
    /// change in the middle of a mix drops the older one at once.
    /// </summary>
    private void Change(int wanted, bool loop, float mix)
    {
        (before, timeBefore, loopsBefore) = mix > 0 ? (playing, time, loops) : (-1, 0, false);
        (playing, time, loops) = (wanted, 0, loop);
        (mixed, mixSeconds) = (0, mix);
        MarkVerticesDirty();
    }

    /// <summary>
    /// Add changes the states in place, so they must be reset before each build or the changes
    /// would pile up. The arrays are replaced just when the skeleton's counts differ.
    /// </summary>
    private void Rest(SkeletonData from)
    {
        if (bones.Length != from.Bones.Length || parts.Length != from.Parts.Length)
        {
            bones = new BoneState[from.Bones.Length];
            axes = new Axes[bones.Length];
            parts = new PartState[from.Parts.Length];
        }
        for (var i = 0; i < bones.Length; i++)
            bones[i] = new BoneState { Position = from.Bones[i].position, Rotation = from.Bones[i].rotation, Scale = from.Bones[i].scale };
        for (var i = 0; i < parts.Length; i++)
            parts[i] = new PartState { Sprite = from.Parts[i].sprite, Alpha = 1 };
    }

    /// <summary>What an animation changes is added in its share, so that two of them mix.</summary>
    private void Add(SkeletonData from, int index, float at, bool loop, float share)
    {
        var wanted = from.Animations[index];
        // With a length of 2, a time of 5 becomes 1 when looping; otherwise it stays at 2 and
        // holds the end pose. A length of 0 can't be repeated and is clamped too.
        at = loop && wanted.length > 0 ? Maths.Repeat(at, wanted.length) : Math.Clamp(at, 0, wanted.length);
        for (var i = 0; i < wanted.tracks.Length; i++)
        {
            var track = wanted.tracks[i];
            var (bone, part) = from.Targets[index][i];
            if (bone >= 0)
            {
                ref var state = ref bones[bone];
                state.Position += new Vector2(Read(track.x, at, 0), Read(track.y, at, 0)) * share;
                state.Rotation += Read(track.rotation, at, 0) * share;
                state.Scale = new Vector2(state.Scale.x * Part(track.scaleX), state.Scale.y * Part(track.scaleY));
            }
            if (part >= 0)
            {
                parts[part].Alpha *= Part(track.alpha);
                // Pictures can't be blended, so the animation with at least half the share sets
                // its own. At exactly 0.5 both do, and the new one wins because it is added last.
                if (track.sprites.Length > 0 && share >= 0.5f)
                    parts[part].Sprite = track.sprites[SpriteKey.Find(track.sprites, at)].sprite;
            }
        }

        // Fades a factor towards 1, which changes nothing: a curve at 3 with a share of 0.25 gives
        // 1.5.
        float Part(Curve? curve) => 1 + (Read(curve, at, 1) - 1) * share;
    }

    /// <summary>
    /// A missing or empty curve gives the neutral value, 0 where the result is added and 1 where it
    /// is multiplied.
    /// </summary>
    private static float Read(Curve? curve, float at, float otherwise) => curve is { KeyCount: > 0 } ? curve.Evaluate(at) : otherwise;

    private void AddPart(MeshBuilder builder, FlatPart part, Sprite sprite, float alpha, Axes holder)
    {
        var own = holder.Inner(part.position, part.rotation, part.scale);
        var size = new Vector2(sprite.Rect.width, sprite.Rect.height);
        // The pivot is a fraction of the size and lands on the part's origin. A sprite of 100 by
        // 50 with pivot (0.5, 0) reaches from (-50, 0) to (50, 50).
        Vector2 low = new(-sprite.Pivot.x * size.x, -sprite.Pivot.y * size.y), high = low + size;
        var uv = sprite.OuterUv;
        var color = Color * part.color;
        // Curves can take the animated alpha out of the range from 0 to 1, so it is clamped before
        // it dims the tint.
        Color32 shown = color with { a = color.a * Maths.Clamp01(alpha) };
        builder.Texture = sprite.Texture;
        // Goes round from the low corner by way of the upper left; x and y of the sprite's uv
        // belong to the low corner, z and w to the high one.
        builder.AddQuad(
            Corner(low.x, low.y, uv.x, uv.y), Corner(low.x, high.y, uv.x, uv.w),
            Corner(high.x, high.y, uv.z, uv.w), Corner(high.x, low.y, uv.z, uv.y));

        UiVertex Corner(float x, float y, float u, float v)
        {
            var place = own.Map(new Vector2(x, y));
            return new UiVertex(new Vector3(place.x, place.y), shown, new Vector2(u, v));
        }
    }
}
