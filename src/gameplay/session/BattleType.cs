namespace Orrery;

public enum BattleType { Matchmaking, Custom, Tutorial, Replay, Simulation, MainHub }
