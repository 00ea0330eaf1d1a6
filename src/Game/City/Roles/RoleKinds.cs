/*
 * Numbers the city's role kinds and two gaits; zero, the default value, names no member.
 */
namespace Brimhold.Game.City;

public enum WorkerTypeEnum
{
    Building = 1,
    Stevedore = 2,
    Patrol = 3,
    /// <summary>Wears clothes of his own.</summary>
    Gather = 4,
    Rescue = 5,
    InnerCityHero = 10,
    Resident = 11,
    InnerCitySoldier = 12,
}

public enum MoveWay
{
    Walk = 1,
    Run = 2,
}
