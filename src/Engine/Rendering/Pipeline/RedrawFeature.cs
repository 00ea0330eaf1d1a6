/*
 * Draws a filtered set of objects again as one pass of a camera. Create turns the serialized
 * settings into a RedrawPass, and AddPasses hands that same pass to the context on each call, so
 * Create has to run first. The pass's constructor puts queue type, layers, override material,
 * depth and stencil choices into an ObjectFilter, while Execute reads only the lens from the
 * settings. A later change to the lens therefore shows at the next Execute, but a changed layer
 * mask, for example, needs another Create.
 */
using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// Draws chosen objects once more: with other passes of their shaders or another material, with other depth and stencil
/// state, or through another lens.
/// </summary>
public class RedrawFeature : RenderFeature
{
    [Serializable]
    public class FilterSettings
    {
        /// <summary>0 opaque, 1 transparent.</summary>
        public int RenderQueueType;
        public int LayerMask;
        /// <summary>Passes of the objects' shaders; empty: the usual ones.</summary>
        public List<string> PassNames = [];

        /// <summary>The same objects with one of the passes alone.</summary>
        /// <returns>null when there are fewer</returns>
        public ObjectFilter? ForPass(int index)
        {
            // A null list counts like an empty one. With two names, index 0 and 1 each give a
            // filter for one pass and 2 gives null, so a caller can count up until null. Override
            // material, depth and stencil state are not carried over. The Engine prefix is needed
            // because the field PassNames hides the type of that name here.
            var names = PassNames is { Count: > 0 } ? PassNames : Engine.PassNames.Usual.All;
            return index < names.Count ? new ObjectFilter([names[index]]) { Transparent = RenderQueueType == 1, LayerMask = LayerMask } : null;
        }
    }

    [Serializable]
    public class StencilSettings
    {
        public bool overrideStencilState;
        public int stencilReference;
        public CompareFunction stencilCompareFunction = CompareFunction.Always;
        public StencilOperation passOperation;
        public StencilOperation failOperation;
        public StencilOperation zFailOperation;
    }

    [Serializable]
    public class CameraSettings
    {
        public bool overrideCamera;
        public bool restoreCamera = true;
        /// <summary>
        /// Only x, y and z are used.
        /// </summary>
        public Vector4 offset;
        public float cameraFieldOfView = 60;
    }

    [Serializable]
    public class Settings
    {
        public string passTag = "Redraw";
        public int Event = PassEvent.AfterOpaques;
        public FilterSettings filterSettings = new();
        public Material? overrideMaterial;
        public int overrideMaterialPassIndex;
        public bool overrideDepthState;
        public CompareFunction depthCompareFunction = CompareFunction.LessEqual;
        public bool enableWrite = true;
        public StencilSettings stencilSettings = new();
        public CameraSettings cameraSettings = new();
    }

    public Settings settings = new();

    private RedrawPass? pass;

    public override void Create()
    {
        // Earlier there is nothing to draw into yet.
        settings.Event = Math.Max(settings.Event, PassEvent.BeforePrePasses);
        // The constructor copies Event from the settings, so the raised value must be written back
        // before this.
        pass = new RedrawPass(settings);
    }

    public override void AddPasses(RenderContext context) => context.AddPass(pass);
}

/// <summary>The pass of a <see cref="RedrawFeature"/>, for features of their own kind to build on.</summary>
public class RedrawPass : RenderPass
{
    private readonly RedrawFeature.Settings settings;
    private readonly ObjectFilter filter;

    public RedrawPass(RedrawFeature.Settings settings)
    {
        this.settings = settings;
        Event = settings.Event;
        filter = new ObjectFilter(settings.filterSettings.PassNames)
        {
            Transparent = settings.filterSettings.RenderQueueType == 1,
            LayerMask = settings.filterSettings.LayerMask,
            OverrideMaterial = settings.overrideMaterial,
            OverridePass = settings.overrideMaterialPassIndex,
        };
        if (settings.overrideDepthState)
            SetDepthState(settings.enableWrite, settings.depthCompareFunction);
        // With the flag off, SetStencil is not called and the other stencil fields have no effect.
        if (settings.stencilSettings is { overrideStencilState: true } stencil)
        {
            filter.SetStencil(stencil.stencilReference, stencil.stencilCompareFunction, stencil.passOperation,
                stencil.failOperation, stencil.zFailOperation);
        }
    }

    public void SetDepthState(bool write, CompareFunction test) => filter.SetDepth(write, test);

    public override void Execute(RenderContext context)
    {
        var lens = settings.cameraSettings;
        // The replacement lens is a perspective one, so an orthographic camera keeps its own
        // matrices.
        if (!lens.overrideCamera || context.Camera.Orthographic)
        {
            context.DrawObjects(filter);
            return;
        }
        var camera = context.Camera;
        // A copy, so the camera's own matrix stays as it is. The offset goes into the translation
        // column and thus acts after the view's rotation: an x of 2 moves everything by 2 along
        // the view's x axis.
        var view = camera.ViewMatrix;
        (view.m03, view.m13, view.m23) = (view.m03 + lens.offset.x, view.m13 + lens.offset.y, view.m23 + lens.offset.z);
        context.SetViewProjection(view, Matrix4x4.Perspective(lens.cameraFieldOfView, camera.Aspect, camera.Near, camera.Far));
        context.DrawObjects(filter);
        // Without this the changed lens stays set in the context for what is drawn after this
        // pass.
        if (lens.restoreCamera)
            context.SetViewProjection(camera.ViewMatrix, camera.ProjectionMatrix);
    }
}
