/*
 * Renders whatever has the FogAreaMask shader pass into a square picture seen along the vertical
 * axis, blurs it and publishes it with its matrix and bounds as shader globals. Create builds the
 * pass from the settings, and AddPasses queues it for game and scene view cameras. The pass takes
 * a target from the pool in Configure, fills it in Execute and gives it back in CleanUp. Matrices,
 * bounds and blur materials are fixed when the pass is built, so changed settings need another
 * Create.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

public enum BlurMethod
{
    BoxFilter = 0,
    Gaussian = 1,
}

/// <summary>
/// Draws the fog areas from above into a blurred picture, for shaders that ask where fog lies: _MaskTex, with _FogAreaMaskMatrix
/// leading there from the world. Areas take part by a shader pass called FogAreaMask.
/// </summary>
public class FLDrawFogAreaMaskFeature : RenderFeature
{
    [Serializable]
    public class Settings
    {
        public int Event = PassEvent.AfterOpaques;
        /// <summary>
        /// -1 has all bits set, so that no layer is left out.
        /// </summary>
        public int layerMask = -1;
        public TextureFilter filterMode = TextureFilter.Linear;

        /// <summary>Side of the picture in pixels.</summary>
        public int rtSize = 512;

        /// <summary>Side of what it shows, in world units.</summary>
        public int mapRange = 15;

        /// <summary>The middle of what it shows.</summary>
        public Vector3 fogPlanePosition = new(0, 10, 0);
        public float blurStrength = 5;
        public BlurMethod blurMethod = BlurMethod.Gaussian;
        public int gaussianIterations = 3;

        /// <summary>Accepted; nothing is drawn with it.</summary>
        public Material? noiseMaterial;
    }

    public Settings settings = new();

    private RenderFogAreaMaskPass? m_RenderFogAreaMaskPass;

    public override void Create()
    {
        // The old pass owns materials that must be destroyed before the reference to it is lost.
        m_RenderFogAreaMaskPass?.End();
        m_RenderFogAreaMaskPass = new RenderFogAreaMaskPass(settings, "FogAreaMaskProfiler");
    }

    public override void AddPasses(RenderContext context)
    {
        // The "or" joins the two camera kinds within the pattern, so the null test covers both.
        if (m_RenderFogAreaMaskPass != null && context.Camera.Kind is CameraKind.Game or CameraKind.SceneView)
            context.AddPass(m_RenderFogAreaMaskPass);
    }

    protected override void OnRelease()
    {
        m_RenderFogAreaMaskPass?.End();
        base.OnRelease();
    }

    public class RenderFogAreaMaskPass : RenderPass
    {
        /// <summary>
        /// How far the view reaches above and below the middle: at the default height of 10, from
        /// -90 to 110.
        /// </summary>
        private const float Reach = 100;

        private static readonly int
            maskTexture = Shader.PropertyId("_MaskTex"), first = Shader.PropertyId("_tempBuffer0"), second = Shader.PropertyId("_tempBuffer1"),
            maskMatrix = Shader.PropertyId("_FogAreaMaskMatrix"), maskBounds = Shader.PropertyId("_FogAreaWorldBounds"),
            BlurStrengthProperty = Shader.PropertyId("_BlurStrength"), globalScale = Shader.PropertyId("_GlobalScale");

        private readonly ObjectFilter filter;
        private readonly string m_ProfilerTag;
        private readonly TargetDescription m_Desc;
        private readonly Matrix4x4 view, projection;
        private readonly Vector4 bounds;
        private readonly BlurMethod m_BlurMethod;

        /// <summary>One for each round.</summary>
        private readonly Material[] m_BlurMaterials;
        private RenderTarget? m_FogAreaMask01;

        public RenderFogAreaMaskPass(Settings settings, string profilerTag)
        {
            Event = settings.Event;
            m_ProfilerTag = profilerTag;
            filter = new ObjectFilter(["FogAreaMask"]) { LayerMask = settings.layerMask };
            m_Desc = new TargetDescription(settings.rtSize, settings.rtSize, HasDepth: false) { Filter = settings.filterMode };
            var half = settings.mapRange / 2f;
            var middle = settings.fogPlanePosition;
            // It looks up, and from both sides of the plane.
            view = Matrix4x4.TRS(middle, Quaternion.Euler(-90, 0, 0), Vector3.One).Inverse;
            projection = Matrix4x4.Ortho(-half, half, -half, half, -Reach, Reach);
            // Lowest corner in x and z, then the size: a range of 15 around the origin gives
            // (-7.5, -7.5, 15, 15).
            bounds = new Vector4(middle.x - half, middle.z - half, 2 * half, 2 * half);
            m_BlurMethod = settings.blurMethod;
            // The strengths are set once, here, and differ by round, so each Gaussian round needs
            // its own material. A count below zero gives none, and then there is no blur; the box
            // filter uses one.
            m_BlurMaterials = new Material[m_BlurMethod == BlurMethod.Gaussian ? Math.Max(0, settings.gaussianIterations) : 1];
            for (var i = 0; i < m_BlurMaterials.Length; i++)
            {
                m_BlurMaterials[i] = new Material(m_BlurMethod == BlurMethod.Gaussian ? "Hidden/GaussianBlur" : "Hidden/BoxBlur");
                // Later Gaussian rounds are stronger: strength 5 gives 1, 6 and 11. The box filter
                // gets whole numbers, so 5.7 becomes 5.
                m_BlurMaterials[i].SetFloat(BlurStrengthProperty, m_BlurMethod == BlurMethod.Gaussian ? settings.blurStrength * i + 1 : (int)settings.blurStrength);
            }
            Shader.SetGlobalFloat(globalScale, 5 / settings.blurStrength);
        }

        public override void Configure(RenderContext context, in TargetDescription target) => m_FogAreaMask01 = TargetPool.Take(m_Desc);

        public override void Execute(RenderContext context)
        {
            var mask = m_FogAreaMask01!;
            var commands = CommandList.Take(m_ProfilerTag);
            commands.SetGlobalMatrix(maskMatrix, projection * view);
            commands.SetGlobalVector(maskBounds, bounds);
            commands.SetViewProjection(view, projection);
            commands.SetTarget(mask, TargetId.None, keep: false);
            commands.SetViewport(new Rect(0, 0, mask.Width, mask.Height));
            commands.ClearTarget(depth: false, color: true, Color.Black);
            // Must run before the objects are drawn, so that they land in the cleared mask with
            // the matrices from above.
            context.Run(commands);
            context.DrawObjects(filter);
            // Puts the camera's own matrices back; otherwise what is drawn next would be seen from
            // the mask's view.
            context.SetViewProjection(context.Camera.ViewMatrix, context.Camera.ProjectionMatrix);
            // Without this the second run would repeat the clearing and wipe out the drawn areas.
            commands.Clear();
            Blur(commands, mask);
            commands.SetGlobalTexture(maskTexture, mask);
            context.Run(commands);
            commands.Return();
        }

        public override void CleanUp(RenderContext context)
        {
            TargetPool.Return(m_FogAreaMask01);
            m_FogAreaMask01 = null;
        }

        internal void End()
        {
            foreach (var material in m_BlurMaterials)
                EngineObject.Destroy(material);
        }

        private void Blur(CommandList commands, RenderTarget mask)
        {
            commands.TakeTemporary(first, m_Desc);
            if (m_BlurMethod == BlurMethod.BoxFilter)
            {
                commands.Blit(mask, TargetId.Named(first), m_BlurMaterials[0], 0);
                commands.Blit(TargetId.Named(first), mask, m_BlurMaterials[0], 1);
            }
            else if (m_BlurMaterials.Length > 0)
            {
                commands.TakeTemporary(second, m_Desc);
                commands.Copy(mask, TargetId.Named(first));
                // Each round goes there and back, starting from the result of the one before, so
                // the outcome is always in the first buffer, from which it is copied to the mask.
                foreach (var material in m_BlurMaterials)
                {
                    commands.Blit(TargetId.Named(first), TargetId.Named(second), material, 0);
                    commands.Blit(TargetId.Named(second), TargetId.Named(first), material, 1);
                }
                commands.Copy(TargetId.Named(first), mask);
                commands.ReleaseTemporary(second);
            }
            commands.ReleaseTemporary(first);
        }
    }
}
