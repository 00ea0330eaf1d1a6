using System.Collections.Generic;
using System.Diagnostics.CodeAnalysis;
using System.Runtime.InteropServices;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>
/// Gives single objects their own values of a material that others share. Each call sets one value and leaves the others; without
/// a renderer on the object itself nothing happens. The bCheckEditor flags are not used.
/// </summary>
public static class MaterialParamKit
{
    private static readonly MaterialBlock m_prop = new();

    public static void SetObjectFloatParam(GameObject? go, string propertyName, float param, bool bCheckEditor = false) =>
        SetObjectFloatParam(RendererOf(go), propertyName, param);

    public static void SetObjectFloatParam(Renderer? render, string propertyName, float param, bool bCheckEditor = false)
    {
        if (!Open(render))
            return;
        m_prop.SetFloat(propertyName, param);
        render.SetBlock(m_prop);
    }

    public static void SetObjectVectorParam(GameObject? go, string propertyName, Vector4 param) =>
        SetObjectVectorParam(RendererOf(go), propertyName, param);

    public static void SetObjectVectorParam(Renderer? render, string propertyName, Vector4 param)
    {
        if (!Open(render))
            return;
        m_prop.SetVector(propertyName, param);
        render.SetBlock(m_prop);
    }

    /// <returns>The object's own value, not the material's; zero when it has none.</returns>
    public static Vector4 GetObjectVectorParam(GameObject? target, string propertyName) => GetObjectVectorParam(RendererOf(target), propertyName);

    /// <inheritdoc cref="GetObjectVectorParam(GameObject?, string)"/>
    public static Vector4 GetObjectVectorParam(Renderer? render, string propertyName) => Open(render) ? m_prop.GetVector(propertyName) : default;

    public static void SetObjectVectorArrayParam(GameObject? target, string propertyName, List<Vector4> values) =>
        SetObjectVectorArrayParam(RendererOf(target), propertyName, values);

    public static void SetObjectVectorArrayParam(Renderer? render, string propertyName, List<Vector4> values)
    {
        if (!Open(render))
            return;
        m_prop.SetVectors(propertyName, CollectionsMarshal.AsSpan(values));
        render.SetBlock(m_prop);
    }

    public static void SetObjectMatrixParam(Renderer? render, string propertyName, Matrix4x4 param)
    {
        if (!Open(render))
            return;
        m_prop.SetMatrix(propertyName, param);
        render.SetBlock(m_prop);
    }

    public static void SetObjectColor(GameObject? go, string propertyName, Color color, bool bCheckEditor = false) =>
        SetObjectColor(RendererOf(go), propertyName, color);

    public static void SetObjectColor(Renderer? render, string propertyName, Color color)
    {
        if (!Open(render))
            return;
        m_prop.SetColor(propertyName, color);
        render.SetBlock(m_prop);
    }

    public static void SetGOColor(GameObject? go, Color color, bool bCheckEditor = false) => SetObjectColor(go, "_Color", color);

    public static void SetTexture(Renderer? render, string propertyName, Texture? tex)
    {
        if (!Open(render))
            return;
        m_prop.SetTexture(Shader.PropertyId(propertyName), tex);
        render.SetBlock(m_prop);
    }

    /// <summary>Changes the material itself, and so all that wear it.</summary>
    public static void SetTextureScale(Renderer? render, string propertyName, Vector2 param, bool bCheckEditor = false)
    {
        if (render)
            render.SharedMaterial?.SetTextureScale(propertyName, param);
    }

    /// <summary>Switches the object's own renderers, or those below it when it has none.</summary>
    public static void SetVisibleRecursively(GameObject? displayNode, bool flag)
    {
        if (!displayNode)
            return;
        var renderers = displayNode.GetComponents<Renderer>();
        foreach (var renderer in renderers.Length > 0 ? renderers : displayNode.GetComponentsInChildren<Renderer>())
            renderer.enabled = flag;
    }

    /// <summary>Gives the object the material's values again.</summary>
    public static void ClearBlock(GameObject? go) => ClearBlock(RendererOf(go));

    /// <inheritdoc cref="ClearBlock(GameObject?)"/>
    public static void ClearBlock(Renderer? render)
    {
        if (render)
            render.SetBlock(null);
    }

    private static Renderer? RendererOf(GameObject? go) => go ? go.GetComponent<Renderer>() : null;

    /// <summary>Reads the renderer's present values, so that they survive the next one.</summary>
    private static bool Open([NotNullWhen(true)] Renderer? render)
    {
        if (!render)
            return false;
        render.GetBlock(m_prop);
        return true;
    }
}
