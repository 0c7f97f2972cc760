global using Player = Orrery.Common.Player;
global using UnitType = Orrery.Common.UnitType;
