using System;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.Scheduler;
using ORN.Base.Foundation.UI.Framework;
using ORN.Foundation.Log;

namespace ORN.Core.Components.Engine;

/// <summary>
/// The SDK's one object in the scene, kept across scenes: a canvas that runs the SDK's work and hands the back key to its panels.
/// Destroyed, it forgets what was queued; the next user gets a new one.
/// </summary>
public class ORNGlobalGameObject : ORNMonoBehaviour
{
    private const string TAG = "ORNGlobalGameObject";

    private static ORNGlobalGameObject? ornGlobalGameObject;

    private ITaskManager? taskManager;

    /// <summary>From the object's first frame until it is destroyed.</summary>
    public bool Started { get; set; }

    /// <summary>Another one in place of this object, or this object.</summary>
    public ITaskManager TaskManager => taskManager ?? this;

    public void SetTaskManager(ITaskManager? taskManager) => this.taskManager = taskManager;

    public static ORNGlobalGameObject GetInstance()
    {
        UniformLogger.Debug(TAG, "ORNGlobalGameObject GetInstance");
        return ornGlobalGameObject ? ornGlobalGameObject : Instance(null);
    }

    /// <param name="addtionalComponents">What else a new object gets; one that is there already stays as it is.</param>
    public static ORNGlobalGameObject Instance(IReadOnlyList<Type?>? addtionalComponents)
    {
        UniformLogger.Debug(TAG, "ORNGlobalGameObject Instance");
        if (ornGlobalGameObject)
            return ornGlobalGameObject;
        var made = CreateCanvas("ORN_GLOBAL_GAME_OBJECT");
        ornGlobalGameObject = made.GetComponent<ORNGlobalGameObject>()!;
        if (addtionalComponents?.Count > 3)
            UniformLogger.Warn(TAG, "Warning:gameComponents exceeded 3!!!");
        foreach (var type in addtionalComponents ?? [])
        {
            if (type == null)
                continue;
            UniformLogger.Debug(TAG, "AddComponent:" + type.FullName);
            try
            {
                made.AddComponent(type);
            }
            catch (Exception e)
            {
                UniformLogger.Exception(TAG, "ORNGlobalGameObject Instantiate AddComponent Failed", e);
            }
        }
        SceneManager.KeepAcrossScenes(made);
        return ornGlobalGameObject;
    }

    public static GameObject CreateCanvas(string name)
    {
        var made = new GameObject(name, typeof(RectTransform), typeof(Canvas), typeof(CanvasScaler), typeof(GraphicRaycaster), typeof(ORNGlobalGameObject))
        {
            Layer = Layers.UI,
        };
        made.GetComponent<Canvas>()!.RenderMode = CanvasMode.Overlay;
        made.GetComponent<CanvasScaler>()!.ScaleMode = ScaleMode.ConstantPixels;
        return made;
    }

    protected override void Start()
    {
        base.Start();
        UniformLogger.Debug(TAG, "ORNGlobalGameObject Initialized");
        Started = true;
    }

    protected override void Update()
    {
        if (IsBackKeyPressed())
            UIStackManager.Instance.OnBackKeyPressed();
        base.Update();
    }

    protected override void OnDestroy()
    {
        UniformLogger.Debug(TAG, "ORNGlobalGameObject OnDestroy");
        ClearRunnables();
        ClearTimerTask();
        Started = false;
        if (ReferenceEquals(ornGlobalGameObject, this))
            ornGlobalGameObject = null;
    }

    /// <summary>A game that has its own idea of the back key is the only one to be asked.</summary>
    private static bool IsBackKeyPressed()
    {
        if (CustomKeyboardEventDelegate is { } custom)
        {
            if (custom() != ORNKeyboardEvent.Escape)
                return false;
            UniformLogger.Debug(TAG, "====== update : ORNKeyboardEvent.Escape");
            return true;
        }
        if (!Input.KeyPressed(KeyCode.Escape))
            return false;
        UniformLogger.Debug(TAG, "====== update : KeyCode.Escape");
        return true;
    }
}
