/*
 * Compiles a pass into a linked OpenGL program, asks the driver which uniforms it has, and then
 * feeds it the values of each draw. Compile builds both stages and hands the linked handle to the
 * constructor, which sorts the uniforms into samplers and plain ones. Use has to come before
 * UseCopyValues and SetGroup, as these write to whichever program is current. Values are looked up
 * in the overrides, the material, the globals and the shader's defaults, in that order. OpenGL
 * keeps uniforms with the program, so the remembered copies stay right only while nothing else
 * writes them.
 */
using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Brimhold.Engine;

/// <summary>
/// One pass compiled for one set of keywords. It remembers what each uniform holds and sends only what differs.
/// </summary>
internal sealed unsafe class ShaderProgram
{
    /// <summary>
    /// The buffer with the frame's values has to be bound at this index, for the constructor points
    /// the Frame block of the program at it.
    /// </summary>
    public const uint FrameBinding = 0;

    private readonly GpuHandle handle;
    private readonly Uniform[] uniforms;
    private readonly Sampler[] samplers;
    /// <summary>
    /// Locations of _FirstValue and _Group, or -1 where the program lacks them; OpenGL ignores a
    /// write to -1.
    /// </summary>
    private readonly int firstValue, group;
    private readonly bool takesCopyValues;
    private Material? lastMaterial;
    private MaterialBlock? lastBlock;
    /// <summary>
    /// What the versions and the count of texture changes were at the last full update. Use
    /// compares them with the present ones to tell whether it can skip the uniforms.
    /// </summary>
    private int lastMaterialVersion, lastBlockVersion, lastGlobalsVersion, lastTextureChanges;

    private ShaderProgram(Shader shader, GpuHandle handle)
    {
        this.handle = handle;
        var gl = Gpu.Gl;
        var block = gl.GetUniformBlockIndex(handle.Id, "Frame");
        if (block != uint.MaxValue)
            gl.UniformBlockBinding(handle.Id, block, FrameBinding);
        // Uniform1 below writes to the current program, so this has to come before the loop.
        Gpu.UseProgram(handle.Id);
        var plain = new List<Uniform>();
        var textures = new List<Sampler>();
        gl.GetProgram(handle.Id, ProgramPropertyARB.ActiveUniforms, out var count);
        for (var i = 0u; i < count; i++)
        {
            var name = gl.GetActiveUniform(handle.Id, i, out var size, out var type);
            var location = gl.GetUniformLocation(handle.Id, name);
            // Members of a uniform block are listed as active too but have no location; their
            // values come from the buffer.
            if (location < 0)
                continue;
            // An array is listed as its first element, such as _Weights[0]. Properties go by the
            // bare name, so the ending is cut off once the location is known.
            if (name.EndsWith("[0]", StringComparison.Ordinal))
                name = name[..^3];
            // The two buffers of the copies are tested by name before IsSampler, which would
            // otherwise take them for textures of the material. Their units are fixed by Copies
            // and must stay clear of those counted up from 0 here.
            if (name == "_CopyValues")
            {
                gl.Uniform1(location, Copies.ValuesUnit);
                takesCopyValues = true;
            }
            else if (name == "_CopyMatrices")
                gl.Uniform1(location, Copies.MatricesUnit);
            else if (IsSampler(type))
            {
                // The unit is the index that the sampler gets in the list: the third one found
                // reads unit 2. Use binds by the same index, so the order must not change
                // afterwards.
                gl.Uniform1(location, textures.Count);
                textures.Add(new Sampler(Shader.PropertyId(name), TargetOf(type), shader.DefaultTexture(name)));
            }
            else if (name is not ("_FirstValue" or "_Group"))
                plain.Add(new Uniform(shader, name, location, size, type));
        }
        firstValue = gl.GetUniformLocation(handle.Id, "_FirstValue");
        group = gl.GetUniformLocation(handle.Id, "_Group");
        NeedsOnlyPositions = AsksOnlyForPositions(gl, handle.Id);
        uniforms = [.. plain];
        samplers = [.. textures];
        // Waits until all samplers are known, since the driver may list _MainTex_TexelSize before
        // _MainTex. FindIndex gives -1 for a uniform that tells no size.
        foreach (var uniform in uniforms)
            uniform.TexelSizeOf = Array.FindIndex(samplers, s => uniform.Name == Shader.PropertyName(s.Id) + "_TexelSize");
    }

    /// <summary>Nothing else of the vertices changes the picture, as for shadows.</summary>
    public bool NeedsOnlyPositions { get; }

    /// <summary>
    /// When this turns false, Shader.GetProgram compiles the variant anew instead of handing this
    /// one out.
    /// </summary>
    public bool IsValid => handle.IsValid;

    /// <returns>null when the text doesn't compile; the reason has then been logged</returns>
    public static ShaderProgram? Compile(Shader shader, string pass, string vertex, string fragment)
    {
        var gl = Gpu.Gl;
        var program = new GpuHandle(GpuKind.Program);
        var vertexStage = CompileStage(shader, pass, ShaderType.VertexShader, vertex);
        // A stage of 0 means failure. After a broken vertex stage the fragment stage isn't tried,
        // so only one error is logged.
        var fragmentStage = vertexStage == 0 ? 0 : CompileStage(shader, pass, ShaderType.FragmentShader, fragment);
        var linked = 0;
        if (fragmentStage != 0)
        {
            gl.AttachShader(program.Id, vertexStage);
            gl.AttachShader(program.Id, fragmentStage);
            gl.LinkProgram(program.Id);
            gl.GetProgram(program.Id, ProgramPropertyARB.LinkStatus, out linked);
            if (linked == 0)
                Complain(shader, pass, "the stages don't fit together", gl.GetProgramInfoLog(program.Id));
        }
        // Once linked, the program no longer needs the stages; OpenGL keeps an attached one until
        // the program goes, and ignores a 0 here.
        gl.DeleteShader(vertexStage);
        gl.DeleteShader(fragmentStage);
        if (linked != 0)
            return new ShaderProgram(shader, program);
        program.Free();
        return null;
    }

    public void Free() => handle.Free();

    /// <summary>Lets go of the material that was drawn last, with its textures. They would outlive their scene here.</summary>
    public void ForgetLastUse()
    {
        (lastMaterial, lastBlock) = (null, null);
        // By reference, as Sampler is a struct and a copy would be changed in vain. With
        // lastMaterial null the next Use looks everything up again.
        foreach (ref var sampler in samplers.AsSpan())
            sampler.Forget();
    }

    /// <summary>Makes the program current and gives it the values that hold for this material and these overrides.</summary>
    public void Use(Material material, MaterialBlock? block)
    {
        Gpu.UseProgram(handle.Id);
        var blockVersion = block?.Version ?? 0;
        // The same objects aren't enough, for their values may have been edited since; each edit
        // has to show in a version.
        var sameValues = ReferenceEquals(lastMaterial, material) && ReferenceEquals(lastBlock, block)
            && lastMaterialVersion == material.Values.Version && lastBlockVersion == blockVersion
            && lastGlobalsVersion == Shader.Globals.Version;
        // Binding happens even when no value differs, because other programs use the same units in
        // between. Only the lookup is saved.
        for (var i = 0; i < samplers.Length; i++)
        {
            ref var sampler = ref samplers[i];
            if (!sameValues || lastTextureChanges != Texture.Changes || sampler.Texture is { destroyed: true })
                sampler.Find(material, block);
            Gpu.BindTexture(i, sampler.Target, sampler.GlId);
        }
        if (sameValues && lastTextureChanges == Texture.Changes)
            return;
        // After the samplers, since uniforms that tell a texture's size read the texture just
        // found.
        foreach (var uniform in uniforms)
            uniform.Update(material, block, samplers);
        (lastMaterial, lastBlock) = (material, block);
        (lastMaterialVersion, lastBlockVersion, lastGlobalsVersion) = (material.Values.Version, blockVersion, Shader.Globals.Version);
        lastTextureChanges = Texture.Changes;
    }

    /// <summary>Tells a shader with values for each copy where those of this draw begin.</summary>
    public void UseCopyValues(int first)
    {
        // Without _CopyValues in the program there is nothing to bind or to write.
        if (!takesCopyValues)
            return;
        Copies.BindValues();
        Gpu.Gl.Uniform1(firstValue, first);
    }

    /// <summary>For small meshes that are drawn in groups.</summary>
    /// <param name="first">In the stream of matrices.</param>
    /// <param name="done">Copies that an earlier call has drawn.</param>
    public void SetGroup(int first, int done, int size) => Gpu.Gl.Uniform3(group, first, done, size);

    private static bool AsksOnlyForPositions(GL gl, uint program)
    {
        gl.GetProgram(program, ProgramPropertyARB.ActiveAttributes, out var count);
        for (var i = 0u; i < count; i++)
        {
            // Only slots strictly between Position and GroupPlace count as further vertex data.
            // Inputs from GroupPlace on don't, nor does the -1 of a built-in such as gl_VertexID.
            var slot = gl.GetAttribLocation(program, gl.GetActiveAttrib(program, i, out _, out _));
            if (slot is > (int)VertexSlot.Position and < (int)VertexSlot.GroupPlace)
                return false;
        }
        return true;
    }

    /// <summary>
    /// Gives 0 when the text doesn't compile, with the reason logged and the stage deleted.
    /// Otherwise the caller has to delete the stage.
    /// </summary>
    private static uint CompileStage(Shader shader, string pass, ShaderType type, string text)
    {
        var gl = Gpu.Gl;
        var stage = gl.CreateShader(type);
        gl.ShaderSource(stage, text);
        gl.CompileShader(stage);
        gl.GetShader(stage, ShaderParameterName.CompileStatus, out var compiled);
        if (compiled != 0)
            return stage;
        Complain(shader, pass, type == ShaderType.VertexShader ? "vertex" : "fragment", gl.GetShaderInfoLog(stage));
        gl.DeleteShader(stage);
        return 0;
    }

    private static void Complain(Shader shader, string pass, string stage, string log)
    {
        // The first message says what is wrong; those after it mostly follow from it.
        var first = log.AsSpan().Trim();
        var end = first.IndexOf('\n');
        EngineLog.Error($"Shader \"{shader.Name}\", pass \"{pass}\", {stage}: {(end < 0 ? first : first[..end])}");
    }

    /// <summary>
    /// A kind of sampler has to be listed here to get a texture unit. TargetOf takes those it
    /// doesn't name for 2D, which holds for Sampler2DShadow.
    /// </summary>
    private static bool IsSampler(UniformType type) => type is UniformType.Sampler2D or UniformType.Sampler2DArray
        or UniformType.SamplerCube or UniformType.Sampler2DShadow or UniformType.SamplerBuffer or UniformType.UnsignedIntSamplerBuffer;

    private static TextureTarget TargetOf(UniformType type) => type switch
    {
        UniformType.Sampler2DArray => TextureTarget.Texture2DArray,
        UniformType.SamplerCube => TextureTarget.TextureCubeMap,
        UniformType.SamplerBuffer or UniformType.UnsignedIntSamplerBuffer => TextureTarget.TextureBuffer,
        _ => TextureTarget.Texture2D,
    };

    /// <summary>
    /// Changes in place, so it must be reached by reference within the array. Texture starts as the
    /// fallback.
    /// </summary>
    private struct Sampler(int id, TextureTarget target, Texture fallback)
    {
        public readonly int Id = id;
        public readonly TextureTarget Target = target;
        private readonly Texture fallback = fallback;
        public Texture Texture = fallback;

        // The plain textures that stand in for a missing one are flat; other kinds of sampler then read nothing.
        public readonly uint GlId => Texture.Target == Target ? Texture.GlId : 0;

        public void Find(Material material, MaterialBlock? block)
        {
            var texture = block?.GetTexture(Id);
            if (!texture)
                texture = material.Values.GetTexture(Id);
            if (!texture)
                texture = Shader.Globals.GetTexture(Id);
            // A texture of another target ends the search with the fallback: a cube map among the
            // overrides for a 2D sampler isn't replaced by the material's texture.
            Texture = texture && texture.Target == Target ? texture : fallback;
        }

        public void Forget() => Texture = fallback;
    }

    private sealed class Uniform
    {
        private readonly int id;
        private readonly int location;
        private readonly UniformType type;
        private readonly float[] fallback;
        private readonly float[] held;
        private bool known;

        public Uniform(Shader shader, string name, int location, int size, UniformType type)
        {
            Name = name;
            id = Shader.PropertyId(name);
            this.location = location;
            this.type = type;
            // Room for the whole array: four matrices of 16 numbers make 64.
            held = new float[Width(type) * size];
            fallback = shader.DefaultNumbers(name);
        }

        public string Name { get; }

        /// <summary>The sampler whose size this uniform tells, or -1.</summary>
        public int TexelSizeOf { get; set; } = -1;

        public void Update(Material material, MaterialBlock? block, Sampler[] samplers)
        {
            if (TexelSizeOf >= 0)
            {
                var texture = samplers[TexelSizeOf].Texture;
                // For a texture of 256 by 128 this holds 1/256, 1/128, 256, 128.
                Hold([1f / texture.Width, 1f / texture.Height, texture.Width, texture.Height]);
                return;
            }
            var numbers = block is null ? default : block.Read(id);
            if (numbers.IsEmpty)
                numbers = material.Values.Read(id);
            if (numbers.IsEmpty)
                numbers = Shader.Globals.Read(id);
            Hold(numbers.IsEmpty ? fallback : numbers);
        }

        private void Hold(ReadOnlySpan<float> numbers)
        {
            // Surplus numbers are cut off, so a longer array set on a material can't run past the
            // uniform. In turn, a single 0.5 for a vec4 becomes 0.5, 0, 0, 0.
            if (numbers.Length > held.Length)
                numbers = numbers[..held.Length];
            // Of a value with fewer numbers the rest is zero, not what another material had there.
            var rest = held.AsSpan(numbers.Length);
            // Compared as bits: packed values may be no numbers at all.
            if (known && MemoryMarshal.AsBytes(numbers).SequenceEqual(MemoryMarshal.AsBytes(held.AsSpan(0, numbers.Length)))
                && !MemoryMarshal.AsBytes(rest).ContainsAnyExcept((byte)0))
                return;
            // Until the first send, held is all zeros without the program having been told so;
            // known keeps a first value of zeros from being skipped.
            known = true;
            numbers.CopyTo(held);
            rest.Clear();
            Send();
        }

        private void Send()
        {
            var gl = Gpu.Gl;
            // Elements, not numbers: a vec4 array with 32 numbers held counts 8.
            var count = (uint)(held.Length / Width(type));
            fixed (float* from = held)
            {
                switch (type)
                {
                    case UniformType.Float: gl.Uniform1(location, count, from); break;
                    case UniformType.FloatVec2: gl.Uniform2(location, count, from); break;
                    case UniformType.FloatVec3: gl.Uniform3(location, count, from); break;
                    case UniformType.FloatVec4: gl.Uniform4(location, count, from); break;
                    case UniformType.FloatMat4: gl.UniformMatrix4(location, count, false, from); break;
                    case UniformType.FloatMat3: gl.UniformMatrix3(location, count, false, from); break;
                    default:
                        // Other types go out one by one as integers, each element at the next
                        // location; the cast drops fractions, so 2.7 becomes 2.
                        for (var i = 0; i < held.Length; i++)
                            gl.Uniform1(location + i, (int)held[i]);
                        break;
                }
            }
        }

        private static int Width(UniformType type) => type switch
        {
            UniformType.FloatVec2 => 2,
            UniformType.FloatVec3 => 3,
            UniformType.FloatVec4 => 4,
            UniformType.FloatMat3 => 9,
            UniformType.FloatMat4 => 16,
            _ => 1,
        };
    }
}
