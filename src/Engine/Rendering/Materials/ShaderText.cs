using System;
using System.Collections.Generic;
using System.Globalization;
using System.Text;

namespace Brimhold.Engine;

/// <summary>The text of a shader is wrong in the named line.</summary>
public sealed class ShaderTextException(int line, string message) : FormatException($"line {line}: {message}")
{
    public int Line { get; } = line;
}

/// <summary>A value that materials can set, with what holds where none is set.</summary>
public sealed class ShaderProperty
{
    public required string Name { get; init; }

    public required int Id { get; init; }

    public required PropertyKind Kind { get; init; }

    public float[] Default { get; init; } = [];

    /// <summary>white, black, grey, clear or flat (a normal map without relief).</summary>
    public string DefaultTexture { get; init; } = "";

    /// <summary>Is on while the value is set, so that a shader need not work with what isn't there.</summary>
    public string Keyword { get; init; } = "";

    /// <summary>The limits of a <see cref="PropertyKind.Range"/>.</summary>
    public float Min { get; init; }

    public float Max { get; init; }

    /// <summary>Each copy of an instanced draw may have its own value.</summary>
    public bool Instanced { get; init; }

    /// <summary>Where it lies among the values of a copy, counted in fours of numbers.</summary>
    internal int CopySlot { get; set; }
}

/// <summary>A number of the render state: given, or read from a property of the material.</summary>
internal readonly record struct StateValue(float Number, int PropertyId = 0);

/// <summary>One way of drawing: a program and its render state.</summary>
internal sealed class ShaderPass
{
    public required string Name { get; init; }

    public required int Line { get; init; }

    public List<(StateField Field, StateValue Value)> State { get; } = [];

    public string Vertex { get; set; } = "";

    public string Fragment { get; set; } = "";

    /// <summary>Its values between the stages are marked for flat faces.</summary>
    public bool MarksFaces { get; set; }

    /// <summary>What it draws may change without anybody setting a value.</summary>
    public bool UsesTime { get; set; }
}

internal enum StateField
{
    BlendSource,
    BlendTarget,
    BlendSourceAlpha,
    BlendTargetAlpha,
    Cull,
    DepthTest,
    DepthWrite,
    ColorMask,
    OffsetFactor,
    OffsetUnits,
    StencilReference,
    StencilReadMask,
    StencilWriteMask,
    StencilTest,
    StencilPass,
    StencilFail,
    StencilDepthFail,
}

/// <summary>
/// Reads the text of a shader: a head of lines that start with <c>#</c>, then the parts of each pass in GLSL.
/// <code>
/// #shader  Lit/Colour
/// #queue   transparent                  opaque, cutout, transparent, overlay or a number
/// #keywords _GLOW _RIM                  each can be switched on in a material
/// #moves-vertices                       may show what lies outside the view without it, so nothing is left out for that
/// #property _MainTex texture white _TEXTURED     the keyword is on while the value is set; other kinds: float 1 | int 0 | range 0 1 0.5 | color 1 1 1 1 | vector 0 0 0 0 | matrix
/// #property _Tint    color 1 1 1 1 instanced
/// #pass    UniversalForward             its state follows; [_Name] takes a number from the material
/// #blend   alpha                        off, alpha, add, multiply, premultiplied, or factors for colour and alpha
/// #cull    back                         off, front, back
/// #depth   test lessequal write on
/// #offset  -1 -1
/// #color-mask [_ColorMask]
/// #stencil ref [_Stencil] test always pass replace read 255 write 255
/// #shared                               GLSL for both stages; before the first pass: for all passes
/// #include lighting                     one of the engine's own texts, read as if it stood here
/// #vertex
/// #fragment
/// </code>
/// </summary>
internal sealed class ShaderText
{
    private const int DeepestInclude = 8;

    private static readonly Dictionary<string, int> queues = new()
    {
        ["background"] = 1000,
        ["opaque"] = 2000,
        ["cutout"] = 2450,
        ["transparent"] = 3000,
        ["overlay"] = 4000,
    };

    private static readonly Dictionary<string, string> blends = new()
    {
        ["off"] = "one zero",
        ["alpha"] = "srcalpha oneminussrcalpha one oneminussrcalpha",
        ["add"] = "srcalpha one zero one",
        ["multiply"] = "dstcolor zero zero one",
        ["premultiplied"] = "one oneminussrcalpha",
    };

    private readonly StringBuilder allPasses = new(), passShared = new(), vertex = new(), fragment = new();
    private StringBuilder? target;
    private ShaderPass? pass;
    private int line, included;

    public string Name { get; private set; } = "";

    public int Queue { get; private set; } = 2000;

    public bool MovesVertices { get; private set; }

    public List<string> Keywords { get; } = [];

    public List<ShaderProperty> Properties { get; } = [];

    public List<ShaderPass> Passes { get; } = [];

    public static ShaderText Read(string text)
    {
        var reader = new ShaderText();
        foreach (var row in text.AsSpan().EnumerateLines())
        {
            reader.line++;
            reader.ReadLine(row);
        }
        reader.EndPass();
        if (reader.Name.Length == 0)
            throw new ShaderTextException(1, "the text must begin with #shader and a name");
        if (reader.Passes.Count == 0)
            throw new ShaderTextException(reader.line, "there is no #pass");
        return reader;
    }

    private void ReadLine(ReadOnlySpan<char> row)
    {
        var trimmed = row.Trim();
        if (trimmed.StartsWith('#'))
        {
            var words = new Words(trimmed[1..].ToString(), line);
            if (ReadDirective(words))
                return;
        }
        if (target is not null)
            target.Append(row).Append('\n');
        else if (!trimmed.IsEmpty && !trimmed.StartsWith("//"))
            throw new ShaderTextException(line, $"\"{trimmed}\" stands outside #shared, #vertex and #fragment");
    }

    /// <returns>false for what belongs to GLSL, such as #if</returns>
    private bool ReadDirective(Words words)
    {
        switch (words.Next())
        {
            case "shader":
                Name = words.Rest();
                return true;
            case "queue":
                var queue = words.Next();
                Queue = queues.TryGetValue(queue, out var number) ? number : (int)words.Number(queue);
                return true;
            case "keywords":
                while (words.Any)
                    Keywords.Add(words.Next());
                if (Keywords.Count > 64)
                    throw new ShaderTextException(line, "a shader has at most 64 keywords");
                return true;
            case "moves-vertices":
                MovesVertices = true;
                return true;
            case "property":
                Properties.Add(ReadProperty(words));
                return true;
            case "pass":
                EndPass();
                pass = new ShaderPass { Name = words.Rest(), Line = line };
                return true;
            case "include":
                Include(words);
                target?.Append("#line ").Append(line + 1).Append('\n');
                return true;
            case "shared":
                Start(pass is null ? allPasses : passShared);
                return true;
            case "vertex":
                Start(vertex);
                return true;
            case "fragment":
                Start(fragment);
                return true;
            case "blend" or "cull" or "depth" or "offset" or "color-mask" or "stencil":
                if (pass is null)
                    throw new ShaderTextException(line, "render state belongs below a #pass");
                ReadState(words);
                return true;
            default:
                return false;
        }
    }

    /// <summary>The engine's own texts may include each other.</summary>
    private void Include(Words words)
    {
        var name = words.Next();
        if (included == DeepestInclude || Shader.ReadResource(name + ".glsl") is not { } text)
            throw words.Wrong($"there is no text \"{name}\" to include");
        included++;
        foreach (var row in text.AsSpan().EnumerateLines())
            ReadLine(row);
        included--;
    }

    private void Start(StringBuilder part)
    {
        if (pass is null && part != allPasses)
            throw new ShaderTextException(line, "#vertex and #fragment belong below a #pass");
        target = part;
        // Errors of the compiler then name the lines of this text.
        target.Append("#line ").Append(line + 1).Append('\n');
    }

    private void EndPass()
    {
        target = null;
        if (pass is null)
            return;
        if (vertex.Length == 0 || fragment.Length == 0)
            throw new ShaderTextException(pass.Line, $"pass \"{pass.Name}\" needs #vertex and #fragment");
        pass.Vertex = $"{allPasses}{passShared}{vertex}";
        pass.Fragment = $"{allPasses}{passShared}{fragment}";
        pass.MarksFaces = pass.Vertex.Contains("FACE ");
        pass.UsesTime = pass.Vertex.Contains("Times") || pass.Fragment.Contains("Times");
        Passes.Add(pass);
        passShared.Clear();
        vertex.Clear();
        fragment.Clear();
    }

    private static ShaderProperty ReadProperty(Words words)
    {
        var name = words.Next();
        var type = words.Next();
        var kind = type switch
        {
            "float" => PropertyKind.Float,
            "int" => PropertyKind.Int,
            "range" => PropertyKind.Range,
            "color" => PropertyKind.Color,
            "vector" => PropertyKind.Vector,
            "matrix" => PropertyKind.Matrix,
            "texture" => PropertyKind.Texture,
            _ => throw words.Wrong($"\"{type}\" is no kind of property"),
        };
        float min = 0, max = 0;
        if (kind == PropertyKind.Range)
            (min, max) = (words.Number(words.Next()), words.Number(words.Next()));
        var texture = kind == PropertyKind.Texture ? words.Next("white") : "";
        var numbers = new List<float>();
        while (words.Any && words.Peek() != "instanced" && words.Peek()[0] != '_')
            numbers.Add(words.Number(words.Next()));
        var keyword = words.Any && words.Peek()[0] == '_' ? words.Next() : "";
        return new ShaderProperty
        {
            Name = name,
            Id = Shader.PropertyId(name),
            Kind = kind,
            Default = Complete(kind, numbers),
            DefaultTexture = texture,
            Keyword = keyword,
            Min = min,
            Max = max,
            Instanced = words.Next("") == "instanced",
        };
    }

    private static float[] Complete(PropertyKind kind, List<float> numbers)
    {
        if (kind == PropertyKind.Matrix)
            return [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1];
        var result = new float[kind switch { PropertyKind.Texture => 0, PropertyKind.Color or PropertyKind.Vector => 4, _ => 1 }];
        for (var i = 0; i < result.Length && i < numbers.Count; i++)
            result[i] = numbers[i];
        return result;
    }

    private void ReadState(Words words)
    {
        switch (words.First)
        {
            case "blend":
                var rest = words.Rest();
                ReadBlend(new Words(blends.GetValueOrDefault(rest, rest), line));
                return;
            case "cull":
                Add<CullMode>(StateField.Cull, words);
                return;
            case "offset":
                Add(StateField.OffsetFactor, words);
                Add(StateField.OffsetUnits, words);
                return;
            case "color-mask":
                Add(StateField.ColorMask, words);
                return;
            case "depth":
                while (words.Any)
                {
                    if (words.Next() is var what && what == "test")
                        Add<CompareFunction>(StateField.DepthTest, words);
                    else if (what == "write")
                        Add<OnOff>(StateField.DepthWrite, words);
                    else
                        throw words.Wrong($"\"{what}\" is neither test nor write");
                }
                return;
            default:
                while (words.Any)
                    ReadStencil(words);
                return;
        }
    }

    private void ReadBlend(Words words)
    {
        Add<BlendFactor>(StateField.BlendSource, words);
        Add<BlendFactor>(StateField.BlendTarget, words);
        // The alpha channel blends like the colours unless it has factors of its own.
        if (!words.Any)
        {
            var both = pass!.State[^2..];
            pass.State.Add((StateField.BlendSourceAlpha, both[0].Value));
            pass.State.Add((StateField.BlendTargetAlpha, both[1].Value));
            return;
        }
        Add<BlendFactor>(StateField.BlendSourceAlpha, words);
        Add<BlendFactor>(StateField.BlendTargetAlpha, words);
    }

    private void ReadStencil(Words words)
    {
        switch (words.Next())
        {
            case "ref": Add(StateField.StencilReference, words); break;
            case "read": Add(StateField.StencilReadMask, words); break;
            case "write": Add(StateField.StencilWriteMask, words); break;
            case "test": Add<CompareFunction>(StateField.StencilTest, words); break;
            case "pass": Add<StencilOperation>(StateField.StencilPass, words); break;
            case "fail": Add<StencilOperation>(StateField.StencilFail, words); break;
            case "depth-fail": Add<StencilOperation>(StateField.StencilDepthFail, words); break;
            case var other: throw words.Wrong($"\"{other}\" is no part of the stencil state");
        }
    }

    private enum OnOff
    {
        Off = 0,
        On = 1,
    }

    private void Add<T>(StateField field, Words words) where T : struct, Enum
    {
        var word = words.Next();
        var value = Enum.TryParse<T>(word, true, out var named) && !char.IsDigit(word[0])
            ? new StateValue(Convert.ToInt32(named, CultureInfo.InvariantCulture))
            : words.Value(word);
        pass!.State.Add((field, value));
    }

    private void Add(StateField field, Words words) => pass!.State.Add((field, words.Value(words.Next())));

    /// <summary>The words of one line.</summary>
    private sealed class Words(string text, int line)
    {
        private readonly string[] words = text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        private int at;

        public string First => words[0];

        public bool Any => at < words.Length;

        public string Peek() => words[at];

        public string Next() => at < words.Length ? words[at++] : throw Wrong("the line ends too early");

        public string Next(string fallback) => at < words.Length ? words[at++] : fallback;

        public string Rest()
        {
            if (at >= words.Length)
                throw Wrong("the line ends too early");
            var rest = string.Join(' ', words[at..]);
            at = words.Length;
            return rest;
        }

        public float Number(string word) =>
            float.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number : throw Wrong($"\"{word}\" is no number");

        public StateValue Value(string word) =>
            word.StartsWith('[') && word.EndsWith(']') ? new StateValue(0, Shader.PropertyId(word[1..^1])) : new StateValue(Number(word));

        public ShaderTextException Wrong(string message) => new(line, message);
    }
}
