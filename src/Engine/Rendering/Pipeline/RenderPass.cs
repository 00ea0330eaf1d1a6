namespace Brimhold.Engine;

/// <summary>Places in a camera's frame. Passes run in the order of these numbers; those between are valid too.</summary>
public static class PassEvent
{
    public const int BeforeRendering = 0;
    public const int BeforeShadows = 50;
    public const int AfterShadows = 100;
    public const int BeforePrePasses = 150;
    public const int AfterPrePasses = 200;
    public const int BeforeOpaques = 250;
    public const int AfterOpaques = 300;
    public const int BeforeSky = 350;
    public const int AfterSky = 400;
    public const int BeforeTransparents = 450;
    public const int AfterTransparents = 500;
    public const int BeforePostProcessing = 550;
    public const int AfterPostProcessing = 600;
    public const int AfterRendering = 1000;
}

/// <summary>One step of drawing a camera's picture. The camera's targets, viewport and matrices are set when it begins.</summary>
public abstract class RenderPass
{
    /// <summary>See <see cref="PassEvent"/>.</summary>
    public int Event { get; set; } = PassEvent.AfterTransparents;

    /// <summary>Called before <see cref="Execute"/> with the size and kind of the camera's target.</summary>
    public virtual void Configure(RenderContext context, in TargetDescription target)
    {
    }

    public abstract void Execute(RenderContext context);

    /// <summary>Called when the camera's picture is complete, to release what the pass took for the frame.</summary>
    public virtual void CleanUp(RenderContext context)
    {
    }
}

/// <summary>Adds passes to the cameras that draw with the renderer it is listed in.</summary>
public abstract class RenderFeature : DataAsset
{
    private bool created;

    [Stored] private bool isActive = true;

    public bool Active
    {
        get => isActive;
        set => isActive = value;
    }

    /// <summary>Builds the passes from the settings. A setting that changes later counts at the next creation.</summary>
    public abstract void Create();

    /// <summary>Called for every camera in every frame while the feature is active.</summary>
    public abstract void AddPasses(RenderContext context);

    /// <summary>Called once the camera's targets exist, before the first pass.</summary>
    public virtual void TargetsReady(RenderContext context)
    {
    }

    /// <summary>Lets <see cref="Create"/> run again before the next frame.</summary>
    public void SettingsChanged() => created = false;

    internal void AddPassesCreated(RenderContext context)
    {
        if (!created)
            Create();
        created = true;
        AddPasses(context);
    }
}
