using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>Shows in the raw image beside it what the scene's camera sees behind that place, blurred as through frosted glass.</summary>
[Needs(typeof(ScreenPart))]
public sealed class FrostedGlass : Behaviour
{
    private const int Smaller = 6;

    private RawImage image = null!;
    private Material blur = null!;
    private RenderTarget? seen;

    protected override void Awake()
    {
        image = GetComponent<RawImage>()!;
        blur = new Material("Hidden/GaussianBlur");
        blur.SetFloat("_BlurStrength", 1.4f);
    }

    protected override void OnEnable()
    {
        RenderContext.CameraFinished += Look;
        image.enabled = true;
    }

    protected override void OnDisable()
    {
        RenderContext.CameraFinished -= Look;
        image.enabled = false;
        image.Texture = null;
        TargetPool.Return(seen);
        seen = null;
    }

    protected override void OnDestroy() => Destroy(blur);

    private void Look(RenderContext context, Camera camera)
    {
        if (camera != Camera.Main)
            return;
        var picture = context.TargetDescription with { HasDepth = false, Filter = TextureFilter.Linear };
        var small = picture.Resized(picture.Width / Smaller, picture.Height / Smaller);
        if (seen is null || seen.Description != small)
        {
            TargetPool.Return(seen);
            seen = TargetPool.Take(small);
        }
        // By way of a middle size, so that no bright spot between two pixels is lost and comes back.
        var half = TargetPool.Take(picture.Resized(picture.Width * 2 / Smaller, picture.Height * 2 / Smaller));
        var other = TargetPool.Take(small);
        context.Copy(context.Target, half);
        context.Copy(half, seen);
        for (var i = 0; i < 2; i++)
        {
            context.Blit(seen, other, blur, 0);
            context.Blit(other, seen, blur, 1);
        }
        TargetPool.Return(half);
        TargetPool.Return(other);
        image.Texture = seen;
    }
}
