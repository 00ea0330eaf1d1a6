using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>A length that follows the size of another element.</summary>
public class LayoutElementExtendedValue
{
    public enum ReferenceTypes
    {
        None = 0,
        Width = 1,
        Height = 2,
    }

    public bool Enabled;
    public ReferenceTypes ReferenceType;
    public RectTransform? Reference;

    /// <summary>Added to the reference's length.</summary>
    public float ReferenceDelta;

    public float TargetValue;

    /// <summary>Brings <see cref="TargetValue"/> up to date. Without a kind of reference it grows by the delta each time.</summary>
    /// <param name="context">Named in the log when something is missing.</param>
    public void ProcessTargetValue(EngineObject? context)
    {
        if (Reference)
        {
            switch (ReferenceType)
            {
                case ReferenceTypes.None:
                    break;
                case ReferenceTypes.Width:
                    TargetValue = Reference.Rect.width;
                    break;
                case ReferenceTypes.Height:
                    TargetValue = Reference.Rect.height;
                    break;
                default:
                    EngineLog.Error($"No support for a referenceType of: {ReferenceType} [{context}]");
                    break;
            }
        }
        else if (ReferenceType != ReferenceTypes.None)
        {
            EngineLog.Error($"This needs a reference to process your target Layout values [{context}]");
            return;
        }
        TargetValue += ReferenceDelta;
    }
}
