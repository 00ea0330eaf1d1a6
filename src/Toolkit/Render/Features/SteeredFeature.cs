using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>A feature that scripts can change while it draws. Each kind takes only the orders that make sense for it.</summary>
public abstract class SteeredFeature : RenderFeature
{
    public virtual void DisableFeatureRun(bool disable)
    {
    }

    /// <param name="passEvent">A <see cref="PassEvent"/>.</param>
    public virtual void ChangeRendererPassEvent(int passEvent)
    {
    }

    public virtual int GetRendererPassEvent() => 0;

    public virtual void SetParameter(string propertyName, Vector4 value)
    {
    }

    public virtual Vector4 GetParameter(string propertyName) => default;

    public virtual void SetColor(string propertyName, Color color)
    {
    }

    /// <summary>Cameras of a scene view show what is there, without finish.</summary>
    protected static bool IsGameView(RenderContext context) => context.Camera.Kind != CameraKind.SceneView;
}
