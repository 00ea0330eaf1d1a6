namespace Framework.Guide;

/// <summary>What points at the place that the guide means. Index of <see cref="UIGuideSerialize.Fingers"/>.</summary>
public enum EFingerType
{
    Click = 0,
    Slide = 1,
    Arrow = 2,
    Effect = 3,
    None = 4,
}

/// <summary>What a tip stands on. Index of <see cref="UIGuideSerialize.DescBgs"/>.</summary>
public enum EDescBGType
{
    Box = 0,
    None = 1,
}

/// <summary>The shape of the hole in the darkened screen.</summary>
public enum EMaskType
{
    None = 0,
    Box = 1,
    Circel = 2,
    Diamond = 3,
}
