/*
 * Sets a particle system of the engine against BareLoop, which does the same kind of work with
 * direct calls to the graphics library. Run makes one system, lets a frame pass so that its
 * particles exist, and compares it with BareLoop.Step twice: with drawing, and with rasterizing
 * switched off. A last comparison leaves BareLoop out and sets a second system, simulated from the
 * start to a growing time, against the first one going on in small steps. Both loops use the one
 * graphics context of the host, so state set by one is seen by the other.
 */
using System;
using Brimhold.Engine;
using Silk.NET.OpenGL;

namespace Brimhold.Bench;

/// <summary>5,000 particles: a frame of the engine beside a loop that moves as many points, uploads their squares and draws them.</summary>
public static unsafe class ParticleBench
{
    private const int Count = 5000, Frames = 50, Rounds = 31;
    private const float Delta = 0.02f;

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Width = 360, Height = 640, Offscreen = true });
        Time.TargetFrameRate = 0;
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.ClearMode = CameraClear.Color;
        camera.Transform.Position = new Vector3(0, 0, -60);
        var system = Make();
        host.RunFrame(Delta);
        // The ratio means something only if both sides move Count points, so another number ends
        // the run here.
        if (system.ParticleCount != Count)
            throw new InvalidOperationException($"There are {system.ParticleCount} particles");
        var bare = new BareLoop(Graphics.Gl);

        void Compare(string what) => Measure.Ratio(what, () => Repeat(() =>
        {
            host.RunFrame(Delta);
            // Finish waits until the commands are carried out, so a frame pays for its own
            // drawing, as Step does.
            Graphics.Gl.Finish();
        }), () => Repeat(bare.Step), Rounds);

        Compare("5,000 particles, drawn");
        // Without the pixels, which cost both the same.
        Graphics.Gl.Enable(EnableCap.RasterizerDiscard);
        Compare("5,000 particles, moved and uploaded");
        Graphics.Gl.Disable(EnableCap.RasterizerDiscard);

        // A timeline tells the time from the beginning in every frame; that must not cost more than going on.
        var (time, led) = (0f, Make());
        // The time is never set back: each Repeat adds 50 * 0.02 = 1 second, so later rounds ask
        // for ever longer times from the start.
        Measure.Ratio("5,000 particles led to a growing time, beside those that go on by themselves",
            () => Repeat(() => led.Simulate(time += Delta)), () => Repeat(() => system.Simulate(Delta, restart: false)), Rounds);
    }

    private static ParticleSystem Make()
    {
        // A rate of 0, one burst of Count and a lifetime of a million seconds keep the number of
        // particles the same in all measured frames.
        var system = new GameObject("Particles").AddComponent<ParticleSystem>();
        (system.Rate, system.StartLifetime, system.Most, system.Size) = (0, 1e6f, Count, new NumberRange(0.1f));
        (system.StartSpeed, system.Shape.origin, system.Shape.radius) = (new NumberRange(0, 0.01f), ParticleOrigin.Sphere, 15);
        system.Bursts = [new ParticleBurst { count = new NumberRange(Count) }];
        // The system starts again here, now that its burst and other settings are in place.
        system.Stop();
        system.Play();
        return system;
    }

    private static void Repeat(Action frame)
    {
        for (var i = 0; i < Frames; i++)
            frame();
    }

    /// <summary>Points with a speed, and nothing that isn't needed to show them as small squares.</summary>
    private sealed class BareLoop
    {
        /// <summary>
        /// Three floats, four colour bytes and two floats make 24 bytes; the attribute offsets 0,
        /// 12 and 16 in the constructor depend on this order.
        /// </summary>
        private struct Corner
        {
            public float X, Y, Z;
            public uint Color;
            public float U, V;
        }

        private readonly GL gl;
        private readonly (float X, float Y, float Z)[] places = new (float, float, float)[Count], speeds = new (float, float, float)[Count];
        private readonly Corner[] corners = new Corner[Count * 4];
        private readonly uint array, buffer, program, target;

        public BareLoop(GL gl)
        {
            this.gl = gl;
            var random = new Random(1);
            for (var i = 0; i < Count; i++)
            {
                places[i] = (random.NextSingle() - 0.5f, random.NextSingle() - 0.5f, 0);
                // Speeds stay below 0.001 a second, so the 50 steps of a Repeat, one second in
                // all, hardly move a point from the middle of the picture.
                speeds[i] = (random.NextSingle() * 0.001f, random.NextSingle() * 0.001f, 0);
            }
            target = gl.GenFramebuffer();
            gl.BindFramebuffer(FramebufferTarget.Framebuffer, target);
            var picture = gl.GenRenderbuffer();
            gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, picture);
            gl.RenderbufferStorage(RenderbufferTarget.Renderbuffer, InternalFormat.Rgba8, 360, 640);
            gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, RenderbufferTarget.Renderbuffer, picture);
            program = BareProgram.Make(gl,
                """
                #version 330 core
                layout(location = 0) in vec3 place;
                layout(location = 1) in vec4 tint;
                layout(location = 2) in vec2 uv;
                out vec4 color;
                out vec2 at;
                void main() { color = tint; at = uv; gl_Position = vec4(place, 1.0); }
                """,
                """
                #version 330 core
                in vec4 color;
                in vec2 at;
                out vec4 result;
                void main() { result = color * (1.0 - length(at - 0.5)); }
                """);
            array = gl.GenVertexArray();
            gl.BindVertexArray(array);
            buffer = gl.GenBuffer();
            gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
            var stride = (uint)sizeof(Corner);
            // Each pointer remembers the buffer bound at this moment, so the bind has to come
            // first.
            gl.VertexAttribPointer(0, 3, VertexAttribPointerType.Float, false, stride, null);
            gl.VertexAttribPointer(1, 4, VertexAttribPointerType.UnsignedByte, true, stride, (void*)12);
            gl.VertexAttribPointer(2, 2, VertexAttribPointerType.Float, false, stride, (void*)16);
            for (var i = 0u; i < 3; i++)
                gl.EnableVertexAttribArray(i);
            var indices = new uint[Count * 6];
            // Each square takes corners 0, 1, 2 and 2, 3, 0 of its own four: index 10 belongs to
            // square 1 and gives 4 + 3 = 7.
            for (var i = 0; i < indices.Length; i++)
                indices[i] = (uint)(i / 6 * 4 + (i % 6) switch { 0 => 0, 1 => 1, 2 or 3 => 2, 4 => 3, _ => 0 });
            // The vertex array keeps this binding, so Step gets its indices by binding the array
            // alone.
            gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, gl.GenBuffer());
            gl.BufferData<uint>(BufferTargetARB.ElementArrayBuffer, indices, BufferUsageARB.StaticDraw);
        }

        public void Step()
        {
            const float half = 0.002f;
            for (var i = 0; i < places.Length; i++)
            {
                // The tuple is a value, so without the reference the new place would be lost after
                // this turn.
                ref var place = ref places[i];
                place.X += speeds[i].X * Delta;
                place.Y += speeds[i].Y * Delta;
                place.Z += speeds[i].Z * Delta;
                // The corners go round from lower left by upper left and upper right to lower
                // right, as the indices expect. A side of 0.004 in clip space is 0.72 pixels wide
                // and 1.28 high.
                corners[i * 4] = new Corner { X = place.X - half, Y = place.Y - half, Z = place.Z, Color = uint.MaxValue };
                corners[i * 4 + 1] = new Corner { X = place.X - half, Y = place.Y + half, Z = place.Z, Color = uint.MaxValue, V = 1 };
                corners[i * 4 + 2] = new Corner { X = place.X + half, Y = place.Y + half, Z = place.Z, Color = uint.MaxValue, U = 1, V = 1 };
                corners[i * 4 + 3] = new Corner { X = place.X + half, Y = place.Y - half, Z = place.Z, Color = uint.MaxValue, U = 1 };
            }
            gl.BindFramebuffer(FramebufferTarget.Framebuffer, target);
            gl.Viewport(0, 0, 360, 640);
            gl.Clear(ClearBufferMask.ColorBufferBit);
            gl.Enable(EnableCap.Blend);
            gl.UseProgram(program);
            gl.BindVertexArray(array);
            // The vertex array doesn't keep this binding, and BufferData writes to whatever is
            // bound here.
            gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
            gl.BufferData<Corner>(BufferTargetARB.ArrayBuffer, corners, BufferUsageARB.StreamDraw);
            gl.DrawElements(PrimitiveType.Triangles, Count * 6, DrawElementsType.UnsignedInt, null);
            gl.Finish();
        }
    }
}
