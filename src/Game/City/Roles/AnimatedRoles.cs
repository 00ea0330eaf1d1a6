/*
 * Gives workers, heroes and soldiers their model, scale, animation states and step sound on top of
 * InnerCityRole. Each constructor stores what LoadModel and the entity will read, then calls Init,
 * which asks for the container. LoadModel runs when that has come and hands AskModel a step to run
 * before the entity is set up, or one to run after the load callback. Materials need care: Worker
 * and InnerCityHero put back the one they found when they are destroyed, while DressedRole changes
 * the blending of the one in use during a fade.
 */
using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;

namespace Brimhold.Game.City;

/// <summary>Builds, carries or gathers.</summary>
public class Worker : InnerCityRole
{
    private const string Model = "npc_gongren", GatherClothes = "npc_gongren_t";
    private const float Scale = 5;
    private static readonly int attack = Animator.HashOf("Attack");

    private readonly WorkerTypeEnum _workerType;
    private Renderer? dressed;
    private Material? usualClothes, ownClothes;

    /// <param name="actionId">The hash of the state that he works in; "Attack" unless it is above 0.</param>
    public Worker(
        Transform? parent, int id, WorkerTypeEnum workerType, Action? moveEndCallBack, Action<GameObject>? loadCompleteCallBack, int actionId,
        bool isCheckHeight)
        : base(parent, id, moveEndCallBack, loadCompleteCallBack, isCheckHeight)
    {
        // Stored before Init, because LoadModel reads it and must find it even if the container is
        // handed over within that call.
        _workerType = workerType;
        (_idleHashId, _walkHashId, _workHashId) = (Animator.HashOf("Idle"), Animator.HashOf("Walk"), actionId > 0 ? actionId : attack);
        // Without an action _audioEvent stays empty, and the entity then adds no step events to
        // the walk clip.
        if (actionId > 0)
            _audioEvent = actionId == attack ? "Worker_CutTree" : "Worker_CutStone";
        Init();
    }

    public override void LoadModel()
    {
        AskModel(Model, Scale, Dress, null);
        if (_workerType != WorkerTypeEnum.Gather)
            return;
        // If the answer is no Material, ownClothes stays null and the model keeps its look. If the
        // role was destroyed in the meantime, _roleModel is null and Dress returns.
        ResPreLoader.goLoader.LoadAsset(GatherClothes, found =>
        {
            ownClothes = found as Material;
            Dress(_roleModel);
        }, ResourceLoadMethod.Sync);
    }

    /// <summary>The model goes to others afterwards.</summary>
    public override void Destroy()
    {
        if (dressed)
            dressed.SharedMaterial = usualClothes;
        dressed = null;
        base.Destroy();
    }

    /// <summary>As soon as both are there, in whatever order they come.</summary>
    private void Dress(GameObject? model)
    {
        // For a gatherer both AskModel and the clothes' answer lead here. Whichever comes first
        // finds the other missing and returns; the second does the work.
        if (!ownClothes || !model || model.GetComponentInChildren<Renderer>() is not { } renderer)
            return;
        (dressed, usualClothes) = (renderer, renderer.SharedMaterial);
        // The usual material has to be read before this, or Destroy would leave the gatherer's
        // clothes on the model.
        renderer.SharedMaterial = ownClothes;
    }
}

/// <summary>Somebody whose looks the scripts choose, and who can fade.</summary>
public abstract class DressedRole(
    Transform? parent, int id, Action? moveEndCallBack, Action<GameObject>? loadCompleteCallBack, bool isCheckHeight)
    : InnerCityRole(parent, id, moveEndCallBack, loadCompleteCallBack, isCheckHeight)
{
    private const int TransparentQueue = 3000, OpaqueQueue = 2000;

    // Factors of blending.
    private const int Zero = 0, One = 1, SourceAlpha = 5, OneMinusSourceAlpha = 10;

    /// <summary>
    /// Null until TakeRenderer has run, and also when the model has no renderer;
    /// ChangeMaterialQueue then does nothing.
    /// </summary>
    private protected Renderer? _renderer;

    public override void ChangeMaterialQueue(bool isTransparent)
    {
        if (!_renderer || _renderer.SharedMaterial is not { } material)
            return;
        material.RenderQueue = isTransparent ? TransparentQueue : OpaqueQueue;
        // When transparent, an alpha of 0.25 mixes a quarter of the model's colour with three
        // quarters of what is behind it. When opaque, the factors 1 and 0 let the model's colour
        // replace the background whatever its alpha.
        material.SetInt("_SrcBlend", isTransparent ? SourceAlpha : One);
        material.SetInt("_DstBlend", isTransparent ? OneMinusSourceAlpha : Zero);
    }

    private protected void TakeRenderer(GameObject model) => _renderer = model.GetComponentInChildren<Renderer>();
}

/// <summary>A hero at home.</summary>
public class InnerCityHero : DressedRole
{
    private const float UsualScale = 8;

    private readonly string _modelName;
    private readonly float _heightOffset, _scale;
    private Material? _defaultMat;

    /// <param name="heightOffset">How far above his place the model stands.</param>
    /// <param name="scale">The usual one unless it is above 0.</param>
    public InnerCityHero(
        Transform? parent, int id, string modelName, Action? moveEndCallBack, Action<GameObject>? loadCompleteCallBack, string? moveAudioEvent,
        float heightOffset, float moveSpeed, bool isCheckHeight, float scale)
        : base(parent, id, moveEndCallBack, loadCompleteCallBack, isCheckHeight)
    {
        (_modelName, _heightOffset, _scale) = (modelName, heightOffset, scale > 0 ? scale : UsualScale);
        (_idleHashId, _walkHashId, _workHashId) = (Animator.HashOf("Idle"), Animator.HashOf("Move"), Animator.HashOf("Attack"));
        (_audioEvent, _speed, _runSpeed) = (moveAudioEvent ?? "", moveSpeed, moveSpeed);
        Init();
    }

    public override void LoadModel() => AskModel(_modelName, _scale, Lift, TakeLook);

    /// <summary>The model goes to others afterwards.</summary>
    public override void Destroy()
    {
        // First, since it ends a fade, for which the material was changed.
        base.Destroy();
        // The fields are cleared only after base.Destroy, because the end of a fade calls
        // ChangeMaterialQueue, which needs _renderer.
        if (_renderer && _defaultMat)
            _renderer.SharedMaterial = _defaultMat;
        (_renderer, _defaultMat) = (null, null);
    }

    private void Lift(GameObject model)
    {
        // AskModel has already put the scale on the container, so the offset grows with it: 0.5 at
        // a scale of 8 lifts the model by 4 units of the parent's space.
        model.Transform.LocalPosition = new Vector3(0, _heightOffset, 0);
        model.Transform.LocalScale = Vector3.One;
    }

    private void TakeLook(GameObject model)
    {
        // The load callback runs just before this and may have destroyed the role. The model has
        // then been returned, and its renderer must not be kept.
        if (IsGone)
            return;
        TakeRenderer(model);
        _defaultMat = _renderer ? _renderer.SharedMaterial : null;
    }
}

/// <summary>One of the guard.</summary>
public class InnerCitySoldier : DressedRole
{
    private const float Scale = 5.5f;

    private readonly string _modelName;

    public InnerCitySoldier(
        Transform? parent, int id, string modelName, Action? moveEndCallBack, Action<GameObject>? loadCompleteCallBack, string? moveAudioEvent,
        bool isCheckHeight)
        : base(parent, id, moveEndCallBack, loadCompleteCallBack, isCheckHeight)
    {
        _modelName = modelName;
        (_idleHashId, _walkHashId, _runHashId) = (Animator.HashOf("Idle"), Animator.HashOf("Walk"), Animator.HashOf("Run"));
        (_workHashId, _audioEvent, _speed, _runSpeed) = (Animator.HashOf("Attack"), moveAudioEvent ?? "", 14, 20);
        Init();
    }

    /// <summary>
    /// TakeRenderer runs before the entity is set up, so a fade begun in the load callback already
    /// finds the renderer.
    /// </summary>
    public override void LoadModel() => AskModel(_modelName, Scale, TakeRenderer, null);
}
