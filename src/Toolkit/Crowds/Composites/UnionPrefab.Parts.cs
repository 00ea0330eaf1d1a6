using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Effects;
using Brimhold.Toolkit.Settings;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Crowds;

// How a part gets to its place. A part that can't be had counts as there, so that the others are seen.
public partial class UnionPrefab
{
    private const string Idle = "idle", CopyMark = "(Clone)";
    private const float LongestHeadStart = 2;

    private void Load(UnionPrefabItem item, int current)
    {
        if (!item.parent)
        {
            Log.Error("UnionPrefab item:{0} is null parent in {1}!", item.assetName, Name);
            FinishCount();
        }
        else if (item.type == UnionPrefabType.GPUSkin)
        {
            AddEntity(item, item.parent);
            FinishCount();
        }
        else if (AssetPool is { } pool)
        {
            var name = item.type == UnionPrefabType.Effect ? EffectHelper.GetEffectLodName(item.assetName) : item.assetName;
            pool.RequestAsset(name, true, asset => Take(item, current, asset));
        }
        else
        {
            FinishCount();
        }
    }

    private void AddEntity(UnionPrefabItem item, GameObject parent)
    {
        if (GpuSkinMgr is not { } crowds)
            return;
        if (_dicEntity.ContainsKey(item.nodePath))
        {
            TellDouble(item);
            return;
        }
        item.IsLoad = true;
        var entity = crowds.CreateObjectEntity(GraphicQualitySetting.InstancesShadow);
        // It stands as high as the whole, also where that is carried above the ground.
        entity.IsCheckHeight = false;
        entity.ShowModel(item.assetName, parent.Transform);
        // So that neighbours don't move in step.
        entity.PlayAnimator(Idle, GameRandom.Range(0, LongestHeadStart));
        _dicEntity[item.nodePath] = entity;
        PutEntity(entity, parent.Transform);
        entity.Activate = item.bShow && GameObject.ActiveInHierarchy;
        parent.CustomSetActive(item.bShow);
    }

    /// <summary>Entities hang on nothing, so they are told where their places have gone.</summary>
    private void PutEntities()
    {
        foreach (var item in unionItems)
        {
            if (item.parent && _dicEntity.TryGetValue(item.nodePath, out var entity))
                PutEntity(entity, item.parent.Transform);
        }
    }

    /// <summary>Where crowds are off, an entity has an object after all, which hangs on its place and is scaled with it.</summary>
    private static void PutEntity(ObjectEntityItem entity, Transform place) =>
        (entity.Position, entity.Rotation, entity.Scale) = (place.Position, place.Rotation, entity.useGPUSkin ? place.LossyScale : Vector3.One);

    private void Take(UnionPrefabItem item, int current, EngineObject? asset)
    {
        if (current != run || !this)
        {
            GiveBack(asset);
            return;
        }
        var part = asset as GameObject;
        if (!part || !item.parent || _dicObjs.ContainsKey(item.nodePath))
        {
            if (asset == null)
                Log.Error("Union RequestAsset Error! Item AssetName = {0}", item.assetName);
            else if (!part)
                Log.Error("The part {0} of {1} is no scene object", item.assetName, Name);
            else if (item.parent)
                TellDouble(item);
            GiveBack(asset);
            FinishCount();
            return;
        }
        var own = part.GetComponent<UnionPrefab>();
        if (own is not null)
            (own.wasRoot, own.bRoot) = (own.wasRoot || own.bRoot, false);
        Place(item, part, item.parent);
        // Whoever is told of the part may clear the whole, and then the part is back in the pool.
        if (current != run)
            return;
        if (own is not null && item.bEnableSub)
        {
            // It may come from somebody who gave it back as it was.
            own.Clear();
            own.RunUnion(_activeKey, () => FinishCount(current));
        }
        else
        {
            FinishCount(current);
        }
        OnLoadFinish(part);
    }

    private void TellDouble(UnionPrefabItem item) => Log.Error("{0} has two parts with the path \"{1}\", so {2} isn't seen", Name, item.nodePath, item.assetName);

    private void Place(UnionPrefabItem item, GameObject part, GameObject parent)
    {
        item.IsLoad = true;
        part.CustomSetActive(true);
        part.Name = part.Name.Replace(CopyMark, "");
        part.Transform.SetParent(parent.Transform, false);
        part.Transform.LocalPosition = part.Transform.LocalEulerAngles = Vector3.Zero;
        part.Transform.LocalScale = Vector3.One;
        if (item.type != UnionPrefabType.Effect)
            part.SetLayerRecursively(parent.Layer);
        _dicObjs[item.nodePath] = part;
        if (item.animator)
        {
            item.animator.enabled = false;
            _dicAnimators[item.nodePath] = item.animator;
        }
        try
        {
            _itemFinishCallback?.Invoke(item.nodePath, part);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"telling of the part \"{item.nodePath}\" of \"{Name}\"");
        }
        parent.CustomSetActive(item.bShow);
    }

    private void FinishCount(int current)
    {
        if (current == run)
            FinishCount();
    }
}
