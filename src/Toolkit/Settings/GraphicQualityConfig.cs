using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Settings;

public enum E_QualityLevel
{
    VeryLow = 0,
    Low = 1,
    Middle = 2,
    High = 3,

    /// <summary>Not a level: stored, it lets the device be judged at the next start.</summary>
    MaxCount = 4,
}

public enum E_ParticleLevel
{
    None = 0,
    Low = 1,
    Middle = 2,
    High = 3,
}

/// <summary>What one quality level draws.</summary>
public class GraphicQualityConfig : DataAsset
{
    public E_QualityLevel QualityLevel;
    public E_ParticleLevel ParticleEffectLevel;

    /// <summary>How many particle effects may play at once.</summary>
    public int ParticleEffectMaxCount;
    public bool BuildingShadow;
    public bool MountainShadow;

    /// <summary>Whether instanced objects cast shadows.</summary>
    public bool InstancesShadow;

    /// <summary>Side of the sun's shadow map: 256 to 4096.</summary>
    public int ShadowLevel;
    public bool UseBloom;
    public bool UseVignette;
    public bool UseColorAdjustments;
    public bool UseShadowsMidtonesHighlights;
}

/// <inheritdoc/>
public class OpenGraphicQualityConfig : GraphicQualityConfig;

/// <summary>Knows processors by name, and the frame rates by which unknown ones are judged.</summary>
public class DeviceScoreConfig : DataAsset
{
    [Serializable]
    public class DeviceInfo
    {
        public string ProcessorName = "";
        public string CodeName = "";

        /// <summary>An <see cref="E_QualityLevel"/>.</summary>
        public int Level;
    }

    public float HighScoreLine;
    public float MiddleScoreLine;
    public List<DeviceInfo> IOSDevices = [];
    public List<DeviceInfo> AndroidDevices = [];
}
