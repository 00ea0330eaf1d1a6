using Brimhold.Engine;

namespace Quarn.Runtime.Collections;

// The dictionaries that stored fields are declared with.
public class StringStringDictionary : SerializableDictionary<string, string>;

public class StringObjectDictionary : SerializableDictionary<string, EngineObject>;

public class ObjectColorDictionary : SerializableDictionary<EngineObject, Color>;

public class ColorArrayStorage : SerializableDictionary.Storage<Color[]>;

public class StringColorArrayDictionary : SerializableDictionary<string, Color[], ColorArrayStorage>;

public class Vector2Dictionary : SerializableDictionary<short, Vector2>;

public class RendererInfoDictionary : SerializableDictionary<string, RendererInfo>;

public class IntColorDictionary : SerializableDictionary<int, Color>;

public class CharIntDictionary : SerializableDictionary<char, int>;

/// <summary>Which part of which lightmap belongs to a renderer.</summary>
public struct RendererInfo
{
    public Renderer? renderer;
    public int lightmapIndex;

    /// <summary>Scale in x and y, offset in z and w.</summary>
    public Vector4 lightmapOffsetScale;
}
