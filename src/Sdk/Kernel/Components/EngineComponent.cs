using System;
using System.Diagnostics.CodeAnalysis;
using Brimhold.Engine;
using ORN.Base.Foundation.Scheduler;
using ORN.Core.Components.Engine;
using ORN.Core.Components.VO;
using ORN.Core.Engine;
using ORN.Foundation.Log;

namespace ORN.Core.Components;

/// <summary>
/// Where the SDK's work runs on the main thread. A game may hand in a task manager and an object of its own; when these are gone, the
/// SDK's own object takes their place, and has to be made on the main thread.
/// </summary>
public class EngineComponent : IComponent
{
    private const string TAG = "EngineComponent";

    private const string Lost = "游戏运行过程中发现 SDK 必需的全局对象丢失，请检查 SDK 的初始化与反初始化流程，" +
        "并确认运行时是否销毁了全局对象 \"ORN_GLOBAL_GAME_OBJECT\"";

    private ITaskManager? taskManager;
    private IMBehaviour? engineHost;

    /// <summary>Makes timers in place of the usual ones.</summary>
    public Func<ITimer>? CreateTimerDelegate { get; init; }

    /// <inheritdoc cref="CreateTimerDelegate"/>
    public Func<IDelayer>? CreateDelayerDelegate { get; init; }

    /// <summary>null when the game wants none.</summary>
    public IGameTaskRunner? GameTaskRunner { get; set; }

    public ITaskManager TaskManager
    {
        get
        {
            // What comes on another thread after the end must not leave a new object to the next game, which would never run.
            if (IsThere(taskManager) || (taskManager != null && !UniformLogger.IsInMainThread()))
                return taskManager;
            UniformLogger.Error(TAG, Lost);
            return taskManager = ORNGlobalGameObject.GetInstance().TaskManager;
        }
    }

    public IMBehaviour MBehaviour
    {
        get
        {
            if (IsThere(engineHost))
                return engineHost;
            UniformLogger.Error(TAG, Lost);
            return engineHost = ORNGlobalGameObject.GetInstance();
        }
    }

    public void OnInit(ComponentManager manager, ComponentInitializationParameters parameters)
    {
        (taskManager, engineHost) = (parameters.TaskManager, parameters.EngineBehaviour);
        if (!parameters.Configuration.EnableGameTaskRunner)
            return;
        UniformLogger.Debug(TAG, "EngineComponent OnInit");
        GameTaskRunner = FindGameTaskRunner();
    }

    public ITimer CreateTimer() => CreateTimerDelegate?.Invoke() ?? new Timer(TaskManager);

    public IDelayer CreateDelayer() => CreateDelayerDelegate?.Invoke() ?? new Delayer(TaskManager);

    private DefaultGameTaskRunner FindGameTaskRunner()
    {
        UniformLogger.Debug(TAG, "InitGameTaskRunner");
        var host = MBehaviour.MBGameObject();
        if (host.Transform.Find(DefaultGameTaskRunner.DEFAULT_TASK_NAME) is { } known)
            return known.GameObject.GetComponent<DefaultGameTaskRunner>()!;
        UniformLogger.Debug(TAG, "EngineComponent go == null");
        var made = new GameObject(DefaultGameTaskRunner.DEFAULT_TASK_NAME, typeof(DefaultGameTaskRunner)) { Layer = host.Layer };
        made.Transform.SetParent(host.Transform);
        made.Transform.LocalScale = Vector3.One;
        return made.GetComponent<DefaultGameTaskRunner>()!;
    }

    /// <summary>What is part of the scene may have been destroyed, which a comparison with null doesn't show.</summary>
    private static bool IsThere([NotNullWhen(true)] object? part) => part is EngineObject inScene ? (bool)inScene : part != null;
}
