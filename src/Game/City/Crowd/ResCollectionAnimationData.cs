using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.City;

/// <summary>What a collection ship gathers.</summary>
public enum E_CollectionShipType
{
    Food = 1,
    Wood = 2,
    Stone = 3,
    Metal = 4,
}

public enum E_ShipPartType
{
    /// <summary>The body.</summary>
    Ship = 0,
    Cargo = 1,
    Arm = 2,
}

/// <summary>An effect on a bone of a ship.</summary>
[Serializable]
public class EffectData
{
    public E_ShipPartType BoneParentType;
    public string BoneName = "";
    [NamesAsset] public string ParticleName = "";

    /// <summary>Seconds.</summary>
    public float ParticleDurationTime;
}

/// <summary>What differs between the ships. Times are in seconds.</summary>
[Serializable]
public class SingleResourceData
{
    public float CollectActionTime = 8.5f;
    public float GatherActionTime = 1.82f;
    public float DelayTime = 0.6f;

    /// <summary>Euler degrees.</summary>
    public Vector3 ResRotateAngleMin, ResRotateAngleMax;
    public List<EffectData> EffectDataList = new(2);
}

/// <summary>How gathering looks. The values are those of the template "ResCollectionPrefab". Times are in seconds.</summary>
public class ResCollectionAnimationData : Behaviour
{
    public Curve? ResVerticalMoveCurve, ResHorizontalMoveCurve, ResScaleCurve;
    public float StoreActionTime = 4;
    public float DurationTime = 0.5f;
    public float IntervalTime = 0.01f;
    public int ResCountPerBatch = 5;
    public int BatchTimes = 2;

    /// <summary>Degrees to each side.</summary>
    public int AngleRange = 60;
    public int DistanceRange = 20;
    public float ResScaleMin = 1, ResScaleMax = 1;
    public int Height = 60;

    /// <summary>One for each <see cref="E_CollectionShipType"/>.</summary>
    public List<SingleResourceData> ResourceDataList = [];
    public float ShipAcceleratedSpeed;
    public Curve? ShipVerticalMoveCurve;
    public float ShipCruiseHeight = 100;
    public float ShipBerthHeight = 20;
}
