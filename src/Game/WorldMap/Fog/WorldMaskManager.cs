using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn.Modular;
using Id = Brimhold.Game.WorldMap.WorldMaskShaderPropId;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// Keeps the masks that cut the clouds and fog over the world open, and paints into them. Shaders read a mask as a global texture,
/// whose name its user chooses. Without a running game every call does nothing.
/// </summary>
public class WorldMaskManager : UpdateModule
{
    public const string CLOUD_UNLOCK_MASK = "CloudUnlockMask", FOG_UNLOCK_MASK = "FogUnlockMask";

    private const string NotApplied = "WorldMaskManager: Please call ApplayMaskData first before UpdateMaskByAreaTex.";
    private const int ShapePass = 0, ClearPass = 1, AreaPass = 2;

    /// <summary>Masks hold only one number, so the smallest format will do.</summary>
    private static readonly TargetFormat[] formats = [TargetFormat.Rgb565, TargetFormat.Rgba4, TargetFormat.RgbaHalf];

    private static WorldMaskManager? ms_instance;

    private readonly Dictionary<string, MaskData> m_vMaskDatas = new(2);

    /// <summary>null until the shader has been looked for; empty when there is none.</summary>
    private Dictionary<string, MaskWorldInfo>? m_vMaskMaterial;
    private ResourceLoader? m_pLoader;

    public static bool HasMaskData(string maskName) => Find(maskName) != null;

    /// <summary>Makes the mask usable, or lets shaders read it by another name from now on.</summary>
    /// <param name="bIfExistGrab">Whether the caller becomes one more user of a mask that is there already, and will release it.</param>
    /// <returns>false for an unknown name</returns>
    public static bool ApplayMaskData(string maskName, string shaderPropName, bool bIfExistGrab = true)
    {
        if (Prepared() is not { } self || !self.m_vMaskMaterial!.TryGetValue(maskName, out var info) || !info.maskGeneMat)
            return false;
        if (self.m_vMaskDatas.TryGetValue(maskName, out var mask))
        {
            if (bIfExistGrab)
                mask.useRef++;
        }
        else
        {
            var format = System.Array.Find(formats, GraphicsFeatures.CanDrawInto);
            var texture = TargetPool.Take(info.size.x, info.size.y, depth: false, format);
            self.m_vMaskDatas.Add(maskName, mask = new MaskData(texture, info.maskGeneMat));
            // Whoever had the texture before has left a picture in it.
            Clear(mask);
        }
        mask.Name(shaderPropName);
        return true;
    }

    /// <summary>Empties the mask. The last user's release ends it.</summary>
    /// <param name="bForce">End it whoever uses it.</param>
    public static void ReleaseMask(string maskName, bool bForce = false)
    {
        if (Find(maskName) is not { } mask)
            return;
        Clear(mask);
        if (--mask.useRef > 0 && !bForce)
            return;
        End(mask);
        ms_instance!.m_vMaskDatas.Remove(maskName);
    }

    public static void ClearMask(string maskName)
    {
        if (Find(maskName) is { } mask)
            Clear(mask);
    }

    public static Texture? GetMaskTexture(string maskName) => Find(maskName)?.maskTexture;

    public static Material? GetMaskMaterial(string maskName) => Find(maskName)?.maskGeneratorMat;

    /// <inheritdoc cref="UpdateMask(string, Vector3, Vector3, float, float, float, float, bool)"/>
    public static void UpdateMask(string maskName, Vector3 position, float radius, float radiusFade, float angle = 360, bool bAdditive = true) =>
        UpdateMask(maskName, position, Vector3.Forward, radius, radius, radiusFade, angle, bAdditive);

    /// <inheritdoc cref="UpdateMask(string, Vector3, Vector3, float, float, float, float, bool)"/>
    public static void UpdateMask(
        string maskName, Vector3 position, Vector3 direction, float radius, float radiusFade, float angle = 360, bool bAdditive = true) =>
        UpdateMask(maskName, position, direction, radius, radius, radiusFade, angle, bAdditive);

    /// <summary>Opens a circle, or the part of it that lies within an angle around a direction.</summary>
    /// <param name="radiusFade">Width of the soft edge inside of the radius.</param>
    /// <param name="angle">In degrees, of the whole opening.</param>
    /// <param name="bAdditive">Whether what is open already stays so.</param>
    public static void UpdateMask(
        string maskName, Vector3 position, Vector3 dir, float radius, float maxRadius, float radiusFade, float angle = 360, bool bAdditive = true)
    {
        if (Applied(maskName) is not { } mask)
            return;
        var material = mask.maskGeneratorMat;
        SetCircle(material, position, dir, radius, maxRadius, radiusFade, angle);
        material.SetTexture(Id._ShapeTex, Texture2D.White);
        material.SetFloat(Id._ShapeExpand, 1);
        material.SetFloat(Id._OnlyShapeSimple, 0);
        Paint(mask, ShapePass, bAdditive);
    }

    /// <summary>Opens the shape that a picture shows, as far as a growing circle has reached it.</summary>
    /// <param name="shapeScale">Size of the picture; 1 reaches to the largest radius.</param>
    /// <param name="bExpand">The picture grows with the circle.</param>
    public static void UpdateMaskTexture(
        string maskName, Texture? regionMaskTexture, EMaskChannel eChannel, float shapeScale, Vector3 position, Vector3 dir, float radius,
        float maxRadius, float radiusFade, bool bAdditive = true, bool bExpand = false)
    {
        if (Applied(maskName) is not { } mask)
            return;
        var material = mask.maskGeneratorMat;
        SetCircle(material, position, dir, radius, maxRadius, radiusFade, 360);
        material.SetTexture(Id._ShapeTex, regionMaskTexture);
        material.SetFloat(Id._ShapeScale, shapeScale);
        material.SetFloat(Id._ShapeExpand, bExpand ? 0 : 1);
        material.SetFloat(Id._OnlyShapeSimple, 1);
        material.SetFloat(Id._ShapeSimpleChanel, (int)eChannel);
        Paint(mask, ShapePass, bAdditive);
    }

    /// <summary>Opens the shape that a picture shows, one of its pixels for each of the mask's.</summary>
    /// <param name="worldCenterPosXZ">In world units.</param>
    /// <returns>whether it was painted</returns>
    public static bool UpdateMaskByAreaTex(string maskName, Texture? areaTex, Vector2 worldCenterPosXZ, EMaskChannel eChannel, bool bAdditive = true)
    {
        if (!areaTex || Applied(maskName) is not { } mask || !ms_instance!.m_vMaskMaterial!.TryGetValue(maskName, out var info))
            return false;
        var material = mask.maskGeneratorMat;
        material.SetVector(Id._WorldCenter, new Vector4(
            worldCenterPosXZ.x / info.worldMinSize.z, worldCenterPosXZ.y / info.worldMinSize.w,
            (float)areaTex.Width / info.size.x * 0.5f, (float)areaTex.Height / info.size.y * 0.5f));
        material.SetTexture(Id._ShapeTex, areaTex);
        material.SetFloat(Id._ShapeSimpleChanel, (int)eChannel);
        Paint(mask, AreaPass, bAdditive);
        return true;
    }

    /// <summary>Softens all edges in the mask.</summary>
    public static void BlurMask(string maskName, int blurStep, float blurStrength)
    {
        if (blurStep < 1 || Find(maskName) is not { } mask)
            return;
        if (!mask.maskBlur)
        {
            if (ms_instance!.FindShader("TextureGaussianBlur") is not { } shader)
                return;
            mask.maskBlur = new Material(shader) { Flags = ObjectFlags.Hidden | ObjectFlags.NeverSaved };
        }
        var picture = mask.maskTexture;
        RenderTarget half = TargetPool.Take(picture.Description), whole = TargetPool.Take(picture.Description);
        mask.maskBlur.SetFloat(Id._BlurStrength, blurStrength);
        var commands = CommandList.Take("Blur of a world mask");
        for (var i = 0; i < blurStep; i++)
        {
            commands.Blit(picture, half, mask.maskBlur, 1);
            commands.Blit(half, whole, mask.maskBlur, 0);
            commands.Copy(whole, picture);
        }
        Run(commands);
        TargetPool.Return(half);
        TargetPool.Return(whole);
        Publish(mask);
    }

    /// <returns>the names that can be applied; null without a running game</returns>
    public static Dictionary<string, MaskWorldInfo>? GetMaskWorldInfos() => Prepared()?.m_vMaskMaterial;

    /// <summary>A step of the module for tools, where no frames drive it.</summary>
    public static void EditorUpdate() => ms_instance?.OnUpdate(0.033f);

    protected override void OnInit()
    {
        base.OnInit();
        ms_instance = this;
        FindMaterials();
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        foreach (var mask in m_vMaskDatas.Values)
            End(mask);
        m_vMaskDatas.Clear();
        // Both masks share one.
        if (m_vMaskMaterial?.GetValueOrDefault(CLOUD_UNLOCK_MASK) is { maskGeneMat: var painter })
            EngineObject.DestroyNow(painter);
        m_vMaskMaterial = null;
        ResourceLoader.Destroy(m_pLoader);
        m_pLoader = null;
        if (ReferenceEquals(ms_instance, this))
            ms_instance = null;
    }

    protected override void OnUpdate(float deltaTime)
    {
        base.OnUpdate(deltaTime);
        if (m_vMaskDatas.Count == 0 || m_vMaskMaterial == null)
            return;
        foreach (var info in m_vMaskMaterial.Values)
            Shader.SetGlobalVector(info.globalSizeShaderPropId, info.worldMinSize);
    }

    private static WorldMaskManager? Prepared()
    {
        ms_instance?.FindMaterials();
        return ms_instance;
    }

    private static MaskData? Find(string maskName) => Prepared()?.m_vMaskDatas.GetValueOrDefault(maskName);

    /// <summary>The mask, to be painted into.</summary>
    private static MaskData? Applied(string maskName)
    {
        var mask = Find(maskName);
        if (mask == null && ms_instance != null)
            EngineLog.Warn(NotApplied);
        return mask;
    }

    private static void SetCircle(Material material, Vector3 position, Vector3 dir, float radius, float maxRadius, float radiusFade, float angle)
    {
        material.SetVector(Id._WorldCenter, new Vector4(position.x, position.y, position.z, 0));
        material.SetFloat(Id._Radius, radius);
        material.SetFloat(Id._MaxRadius, maxRadius);
        material.SetFloat(Id._InnerRadius, 0);
        material.SetFloat(Id._RadiusFade, radiusFade);
        material.SetFloat(Id._SectorAngle, angle);
        material.SetVector(Id._SectorDir, new Vector4(dir.x, dir.y, dir.z, 0));
    }

    private static void Paint(MaskData mask, int pass, bool additive)
    {
        var commands = CommandList.Take("World mask");
        // The shader adds to what was there, and can't read the texture that it draws into.
        var before = additive ? TargetPool.Take(mask.maskTexture.Description) : null;
        if (before != null)
            commands.Copy(mask.maskTexture, before);
        commands.Blit(before != null ? before : (TargetId?)null, mask.maskTexture, mask.maskGeneratorMat, pass);
        Run(commands);
        TargetPool.Return(before);
        Publish(mask);
    }

    private static void Clear(MaskData mask)
    {
        var commands = CommandList.Take("World mask");
        commands.Blit(null, mask.maskTexture, mask.maskGeneratorMat, ClearPass);
        Run(commands);
    }

    private static void Run(CommandList commands)
    {
        if (Graphics.IsAvailable)
            commands.Run();
        commands.Return();
    }

    private static void Publish(MaskData mask)
    {
        Shader.SetGlobalTexture(mask.maskShaderPropId, mask.maskTexture);
        mask.published.Add(mask.maskShaderPropId);
    }

    private static void End(MaskData mask)
    {
        // Others will draw into the texture, and their pictures must not cut the clouds.
        foreach (var name in mask.published)
        {
            if (ReferenceEquals(Shader.GetGlobalTexture(name), mask.maskTexture))
                Shader.SetGlobalTexture(name, Texture2D.Black);
        }
        EngineObject.DestroyNow(mask.maskBlur);
        TargetPool.Return(mask.maskTexture);
    }

    private void FindMaterials()
    {
        if (m_vMaskMaterial != null)
            return;
        m_vMaskMaterial = new Dictionary<string, MaskWorldInfo>(2);
        if (FindShader("CloudUnlockMask") is not { } shader)
            return;
        var info = new MaskWorldInfo(new Material(shader) { Flags = ObjectFlags.Hidden | ObjectFlags.NeverSaved });
        m_vMaskMaterial.Add(CLOUD_UNLOCK_MASK, info);
        m_vMaskMaterial.Add(FOG_UNLOCK_MASK, info);
    }

    private Shader? FindShader(string shortName)
    {
        var name = "EN/" + shortName;
        var shader = Shader.Find(name);
        if (!shader)
        {
            m_pLoader ??= ResourceLoader.Create();
            m_pLoader.LoadAsset(name, found => shader = found as Shader, ResourceLoadMethod.Sync);
        }
        if (shader)
            return shader;
        EngineLog.Error($"WorldMaskManager: {shortName} shader not found, please check if the shader is included in the project.");
        return null;
    }
}
