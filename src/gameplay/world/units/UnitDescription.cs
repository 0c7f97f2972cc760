namespace Orrery.Gameplay;

public struct UnitDescription : IComponentStatic
{
    public TextRef? text;
    public Ability[] abilities;

    public struct Ability
    {
        /// <summary>Name of a vector icon.</summary>
        public string iconResource;
        public TextRef? text;
    }
}
