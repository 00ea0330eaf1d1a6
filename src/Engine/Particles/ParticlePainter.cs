/*
 * Turns the live particles of a system into what one camera draws: quads, mesh placements with
 * colours, or trail ribbons. Begin stores the system, camera, frame and draw order that WriteQuads
 * and WritePlaces then read, so it must run before either and again when any of these change.
 * WriteTrails is static and needs no Begin. All three paths rewind particles by the system's Ahead
 * seconds, skip those whose rewound age is negative, and pack the rest without gaps, so callers
 * must go by the returned count or length.
 */
using System;
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Brimhold.Engine;

/// <summary>How a renderer shows each particle as a picture.</summary>
internal readonly record struct ParticleLook(ParticleForm Form, float Stretch, int Columns, int Rows, bool OnePicture);

/// <summary>Turns particles into what a camera draws.</summary>
internal sealed class ParticlePainter
{
    private ParticleSystem system = null!;
    private Camera camera = null!;
    /// <summary>
    /// Takes particle places to the world; identity when the particles already live there.
    /// </summary>
    private Matrix4x4 frame;
    private Vector3 eye;
    private float back;
    /// <summary>
    /// Null means storage order, oldest first. Otherwise only the first Count entries are valid, as
    /// the array behind it may be longer.
    /// </summary>
    private int[]? order;
    private int[] sortedOrder = [];
    private float[] distances = [];
    /// <summary>
    /// Kept between calls. WritePlaces returns a span over it, so the next call overwrites colours
    /// handed out earlier.
    /// </summary>
    private Vector4[] colors = [];

    /// <summary>
    /// Includes particles that are not born yet, so it is the room to reserve and not the number
    /// that will be drawn.
    /// </summary>
    public int Count => system.Particles.Count;

    public void Begin(ParticleSystem shown, Camera seenBy, bool farthestFirst)
    {
        (system, camera, back, eye) = (shown, seenBy, shown.Ahead, seenBy.Transform.Position);
        frame = shown.InWorld ? Matrix4x4.Identity : shown.Transform.LocalToWorld;
        // Sort reads the system and camera, so it has to come after they are set.
        if (farthestFirst)
            Sort();
        else
            order = null;
    }

    /// <returns>how many there are; those that are not born yet are left out</returns>
    public int WriteQuads(in ParticleLook look, Span<QuadVertex> corners)
    {
        var particles = system.Particles;
        ReadOnlySpan<float> x = particles[ParticleLane.X], y = particles[ParticleLane.Y], z = particles[ParticleLane.Z];
        ReadOnlySpan<float> speedX = particles[ParticleLane.SpeedX], speedY = particles[ParticleLane.SpeedY], speedZ = particles[ParticleLane.SpeedZ];
        ReadOnlySpan<float> ages = particles[ParticleLane.Age], aging = particles[ParticleLane.Aging], sizes = particles[ParticleLane.Size];
        ReadOnlySpan<float> turns = particles[ParticleLane.Turn], spins = particles[ParticleLane.Spin], tints = particles[ParticleLane.Color];
        var course = system.Course;
        var (right, up) = Axes(look.Form);
        Vector128<float> toX = Column(0), toY = Column(1), toZ = Column(2), origin = Column(3);
        var hasPictures = look.Columns * look.Rows > 1;
        var turned = system.Turns && look.Form != ParticleForm.Stretched;
        var whole = new Vector4(0, 0, 1, 1);
        var written = 0;
        for (var n = 0; n < x.Length; n++)
        {
            var i = order is null ? n : order[n];
            // With an age of 0.01, an aging of 0.2 and 0.1 seconds back, this gives -0.01: not
            // born yet at the moment shown.
            var age = ages[i] - aging[i] * back;
            if (age < 0)
                continue;
            // The frame's matrix product written out by columns, on the rewound place.
            var place = toX * (x[i] - speedX[i] * back) + toY * (y[i] - speedY[i] * back) + toZ * (z[i] - speedZ[i] * back) + origin;
            var half = sizes[i] * course.Size(age) * 0.5f;
            Vector128<float> across, along;
            if (turned)
            {
                // Turns both half sides within the picture's plane. At a quarter turn, across
                // becomes up and along becomes minus right.
                var (sine, cosine) = MathF.SinCos(turns[i] - spins[i] * back);
                across = right * (half * cosine) + up * (half * sine);
                along = up * (half * cosine) - right * (half * sine);
            }
            else if (look.Form == ParticleForm.Stretched)
            {
                // The speed goes through the three axes without the origin, because it is a
                // direction and not a place.
                Lay(place, toX * speedX[i] + toY * speedY[i] + toZ * speedZ[i], half, look.Stretch, out across, out along);
            }
            else
            {
                (across, along) = (right * half, up * half);
            }
            var uv = hasPictures ? Picture(look, age, particles[ParticleLane.Chance][i]) : whole;
            var tint = course.Tint(age, tints[i]);
            ref var corner = ref corners[written * 4];
            // Out of range for none of the four, because the room is for all particles.
            Write(ref corner, place - across - along, tint, uv.x, uv.y);
            // The corners run lower left, upper left, upper right, lower right; uv holds left,
            // bottom, right, top in x, y, z, w.
            Write(ref Unsafe.Add(ref corner, 1), place - across + along, tint, uv.x, uv.w);
            Write(ref Unsafe.Add(ref corner, 2), place + across + along, tint, uv.z, uv.w);
            Write(ref Unsafe.Add(ref corner, 3), place + across - along, tint, uv.z, uv.y);
            written++;
        }
        return written;
    }

    /// <summary>The same for meshes.</summary>
    /// <returns>the colours of those that there are</returns>
    public ReadOnlySpan<Vector4> WritePlaces(Span<Matrix4x4> places)
    {
        // The sorted order is not used here; copies come in storage order. Places must not be
        // longer than Count, since its length drives the index into the lanes.
        var particles = system.Particles;
        if (colors.Length < places.Length)
            colors = new Vector4[places.Length * 2];
        var written = 0;
        for (var i = 0; i < places.Length; i++)
        {
            var age = particles[ParticleLane.Age][i] - particles[ParticleLane.Aging][i] * back;
            if (age < 0)
                continue;
            var place = PlaceOf(particles, i, back);
            var size = particles[ParticleLane.Size][i] * system.Course.Size(age);
            var turn = particles[ParticleLane.Turn][i] - particles[ParticleLane.Spin][i] * back;
            // Chance stays the same for life, so the axis does too. It leans 45 degrees from up,
            // towards a side picked by chance: 0 gives (1, 1, 0).
            var (sine, cosine) = MathF.SinCos(particles[ParticleLane.Chance][i] * MathF.PI * 2);
            var axis = new Vector3(cosine, 1, sine);
            places[written] = frame * Matrix4x4.TRS(place, Quaternion.AngleAxis(turn * Maths.RadToDeg, axis), new Vector3(size, size, size));
            // For the shaders: it receives shadows.
            places[written].m33 = 1;
            Color color = system.Course.Color(age, particles.Colors[i]);
            colors[written++] = new Vector4(color.r, color.g, color.b, color.a);
        }
        return colors.AsSpan(0, written);
    }

    /// <summary>
    /// Corners needs room for ParticleTracks.Length quads per particle. Known places plus the head
    /// make known + 1 points, and so known quads.
    /// </summary>
    public static int WriteTrails(ParticleSystem system, Camera camera, Span<QuadVertex> corners)
    {
        var particles = system.Particles;
        var frame = system.InWorld ? Matrix4x4.Identity : system.Transform.LocalToWorld;
        var form = system.TrailForm;
        var back = system.Ahead;
        Span<Vector3> places = stackalloc Vector3[ParticleTracks.Length];
        Span<RibbonPoint> points = stackalloc RibbonPoint[ParticleTracks.Length + 1];
        var written = 0;
        for (var i = 0; i < particles.Count; i++)
        {
            var age = particles[ParticleLane.Age][i] - particles[ParticleLane.Aging][i] * back;
            // A negative track means the particle has none, and the check must come before Read
            // uses it as an index.
            if (age < 0 || particles.Tracks[i] < 0 || system.Tracks.Read(particles.Tracks[i], places) is var known && known == 0)
                continue;
            var size = particles[ParticleLane.Size][i] * system.Course.Size(age);
            var color = system.Course.Color(age, particles.Colors[i]);
            var head = PlaceOf(particles, i, back);
            for (var n = 0; n <= known; n++)
            {
                // Measured against the full track length, not the known part. A trail with half
                // its places known ends midway between the two widths, at half the alpha.
                var part = n / (float)ParticleTracks.Length;
                points[n] = new RibbonPoint
                {
                    Position = frame.MultiplyPoint3x4(n == 0 ? head : places[n - 1]),
                    Width = size * Maths.Lerp(form.startWidth, form.endWidth, part),
                    Color = color with { a = (byte)(color.a * (1 - part)) },
                    Along = part,
                };
            }
            Ribbon.Write(points[..(known + 1)], camera, corners[(written * 4)..]);
            written += known;
        }
        return written;
    }

    /// <summary>Where a particle was that many seconds ago.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static Vector3 PlaceOf(ParticleSet particles, int i, float back) => new(
        particles[ParticleLane.X][i] - particles[ParticleLane.SpeedX][i] * back,
        particles[ParticleLane.Y][i] - particles[ParticleLane.SpeedY][i] * back,
        particles[ParticleLane.Z][i] - particles[ParticleLane.SpeedZ][i] * back);

    /// <summary>
    /// Lays 16 bytes over the start of the vertex, so QuadVertex must begin with three position
    /// floats followed by the colour. The tint is colour bytes in a float's bits; do no arithmetic
    /// on it.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static void Write(ref QuadVertex corner, Vector128<float> place, float tint, float u, float v)
    {
        Unsafe.As<QuadVertex, Vector128<float>>(ref corner) = place.WithElement(3, tint);
        corner.Uv = new Vector2(u, v);
    }

    /// <summary>The half sides of a picture, as the camera or the ground asks for them.</summary>
    private (Vector128<float> Right, Vector128<float> Up) Axes(ParticleForm form)
    {
        var view = camera.Transform;
        var (right, up) = form switch
        {
            ParticleForm.Flat => (Vector3.Right, Vector3.Forward),
            ParticleForm.Upright => (view.Right, Vector3.Up),
            _ => (view.Right, view.Up),
        };
        // Particles that belong to the object grow with it.
        var scale = system.InWorld ? Vector3.One : system.Transform.LossyScale;
        // Places get their scale from the frame, but these sides never pass through it, so it is
        // applied here.
        return (Wide(right * scale.x), Wide(up * scale.y));
    }

    /// <summary>
    /// Across is at right angles to both movement and line of sight, which turns the broad side to
    /// the camera. The whole length is size plus speed times stretch: size 1, speed 10 and stretch
    /// 0.1 give 2. Below a speed of 0.0001, along is zero and the quad has no area, which avoids
    /// dividing by almost nothing.
    /// </summary>
    private void Lay(Vector128<float> place, Vector128<float> speed, float half, float stretch, out Vector128<float> across, out Vector128<float> along)
    {
        var way = new Vector3(speed[0], speed[1], speed[2]);
        // Lines of sight are parallel in an orthographic camera; otherwise each place has its own,
        // from the eye.
        var view = camera.Orthographic ? camera.Transform.Forward : new Vector3(place[0], place[1], place[2]) - eye;
        var length = way.Length;
        across = Wide(Vector3.Cross(way, view).Normalized * half);
        along = length < 1e-4f ? Vector128<float>.Zero : Wide(way * ((half + length * stretch * 0.5f) / length));
    }

    private static Vector4 Picture(in ParticleLook look, float age, float chance)
    {
        var count = look.Columns * look.Rows;
        // The minimum keeps a value of 1 on the last picture. With 4 columns and 2 rows, 0.7 gives
        // picture 5: second column, lower row, so left 0.25, bottom 0, right 0.5, top 0.5.
        var number = Math.Min(count - 1, (int)((look.OnePicture ? chance : age) * count));
        // Read like text: from the upper left.
        float left = number % look.Columns / (float)look.Columns, top = 1 - number / look.Columns / (float)look.Rows;
        return new Vector4(left, top - 1f / look.Rows, left + 1f / look.Columns, top);
    }

    private void Sort()
    {
        var count = Count;
        if (distances.Length < count)
            (distances, sortedOrder) = (new float[count * 2], new int[count * 2]);
        // Taken after the buffers may have been replaced, so that it points to the current one.
        order = sortedOrder;
        // Forward is brought into the particles' space once, instead of taking each place to the
        // world.
        var ahead = camera.Transform.Forward;
        if (!system.InWorld)
            ahead = system.Transform.InverseTransformVector(ahead);
        ReadOnlySpan<float> x = system.Particles[ParticleLane.X], y = system.Particles[ParticleLane.Y], z = system.Particles[ParticleLane.Z];
        for (var i = 0; i < count; i++)
            (distances[i], order[i]) = (-(x[i] * ahead.x + y[i] * ahead.y + z[i] * ahead.z), i);
        // Depths are negated, so ascending order puts the farthest first: depths 3 and 8 become -3
        // and -8, and the second leads. The indices move along with their keys.
        distances.AsSpan(0, count).Sort(order.AsSpan(0, count));
    }

    private Vector128<float> Column(int column) => Wide((Vector3)frame.GetColumn(column));

    /// <summary>
    /// The fourth element stays 0 through the sums until Write puts the tint there.
    /// </summary>
    private static Vector128<float> Wide(Vector3 v) => Vector128.Create(v.x, v.y, v.z, 0);
}
